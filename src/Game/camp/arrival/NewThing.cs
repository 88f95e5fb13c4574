using System.Collections;

/// <summary>
/// Something that may open by itself in the camp. <see cref="NewThings.Co_Show"/> decides for all of them whether and
/// when.
/// </summary>
/// <param name="Open">
/// Opens it. What it returns ends when the player has closed it; null when nothing has opened.
/// </param>
public sealed record NewThing(Func<IEnumerator?> Open)
{
    /// <summary>Whether there may be something to show. Otherwise nobody is kept waiting for it.</summary>
    public Func<bool> IsThere { get; init; } = static () => true;

    /// <summary>Whether the server still has to say what there is.</summary>
    public Func<bool> IsUndecided { get; init; } = static () => false;

    /// <summary>How long the server may take.</summary>
    public float LongestDecisionSeconds { get; init; }
}
