using Engine;

/// <summary>What the player is told of his newest blow.</summary>
/// <param name="Title">A key of the texts, as is the detail.</param>
public readonly record struct SongCall(string Title, string Detail, Color Color);
