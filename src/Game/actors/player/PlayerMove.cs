using Engine;

/// <summary>Moves a hero from cell to cell. Each step begins fast, so that it answers the key at once.</summary>
public sealed class PlayerMove : CharacterMove
{
    public PlayerMove() => moveEase = Ease.OutQuad;
}
