using Engine;

/// <summary>Carries a hero from cell to cell: off at once and softly down, since each step answers a finger.</summary>
public sealed class PlayerMove : CharacterMove
{
    public PlayerMove() => moveEase = Ease.OutQuad;
}
