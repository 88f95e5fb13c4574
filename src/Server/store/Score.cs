namespace Server;

/// <summary>
/// An account's score on a ranking board. Higher numbers are better; if they are equal, the earlier score is.
/// </summary>
/// <param name="First">
/// The main number. If it is equal, <paramref name="Second"/> decides. Times are stored as negative numbers, so that
/// shorter ones are better.
/// </param>
/// <param name="AtMs">When it was reached, in milliseconds since 1970.</param>
/// <param name="Text">What is shown to others about the score and its player.</param>
public sealed record Score(string Account, long First, long Second, long AtMs, string Text);
