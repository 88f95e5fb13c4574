/*
 * Looks up special stages by their key or by their game mode, and checks that the list of them is
 * sound. Both lookups go through Only, which searches the entries anew on each call. Validate and
 * Check share FindIssue, which stops at the first problem and puts the key in front of an issue
 * that comes from an entry itself.
 */
using System.Diagnostics.CodeAnalysis;

/// <summary>
/// Stages that aren't a row of ordinary floors: the rooms of the event modes, the raid, the waves and the puzzles.
/// </summary>
[Folder("stages/special")]
public sealed partial class SpecialMapRegistry : ContentRecord, IChecked
{
    public Entry[] entries = [];

    public IReadOnlyList<Entry> Entries => entries;

    public bool TryGet(StageType key, [NotNullWhen(true)] out Entry? entry) =>
        Only(one => one.key == key, $"Duplicate special map key: {key}", out entry);

    public bool TryGetForMode(GameModeType mode, [NotNullWhen(true)] out Entry? entry) =>
        Only(one => one.gameMode == mode, $"Duplicate special map mode: {mode}", out entry);

    public bool Validate([NotNullWhen(false)] out string? issue)
    {
        issue = FindIssue();
        return issue is null;
    }

    public void Check(ContentCheck check)
    {
        if (!Validate(out string? issue))
            check.Mistake(issue, nameof(entries));
    }

    string? FindIssue()
    {
        HashSet<StageType> keys = [];
        HashSet<GameModeType> modes = [];
        foreach (Entry entry in entries)
        {
            // Add returns false for a value that is already in the set, so the second entry with
            // the same key or mode ends the check here.
            if (entry.key == StageType.None || !keys.Add(entry.key) || !modes.Add(entry.gameMode))
                return "Special map keys and modes must be present and unique.";
            if (!entry.Validate(out string? own))
                return $"Special map {entry.key}: {own}";
        }
        return null;
    }

    bool Only(Predicate<Entry> wanted, string problem, [NotNullWhen(true)] out Entry? entry)
    {
        Entry[] found = Array.FindAll(entries, wanted);
        // No match gives false and null, but two matches throw, so that the order of the entries
        // never decides which one is used.
        if (found.Length > 1)
            throw new InvalidOperationException(problem);
        entry = found.FirstOrDefault();
        return entry is not null;
    }
}
