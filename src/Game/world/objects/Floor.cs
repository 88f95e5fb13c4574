/// <summary>Plain ground.</summary>
public sealed class Floor : GridTile;
