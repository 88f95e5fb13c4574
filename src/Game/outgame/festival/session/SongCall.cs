using Engine;

/// <summary>What the player reads about his newest strike. Title and detail are keys of texts.</summary>
public readonly record struct SongCall(string Title, string Detail, Color Color);
