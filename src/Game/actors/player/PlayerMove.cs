using Engine;

/// <summary>Moves a hero from cell to cell. Each step begins fast, so that it answers the key at once.</summary>
public sealed class PlayerMove : CharacterMove
{
    /// <summary>Steps that follow each other so closely are a walk, which must look even.</summary>
    const float WalkSeconds = 0.05f;

    public PlayerMove() => moveEase = Ease.OutQuad;

    /// <summary>Whoever steps out of the red sees half of the way in the first fifth of the time.</summary>
    protected override Ease StepEase => HasMovedWithin(WalkSeconds) ? moveEase : Ease.OutCubic;
}
