/// <summary>A player on a board, in the words in which it is shown.</summary>
/// <param name="Rank">0 if he has none.</param>
public sealed record BoardPlace(int Rank, string Name, string Avatar, string Frame, string Score, bool IsMine);
