/// <summary>Carries a hero from cell to cell.</summary>
public sealed class PlayerMove : CharacterMove;
