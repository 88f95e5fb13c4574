/// <summary>
/// What no name may contain, anywhere in it. Words of less than three letters would forbid too many good names.
/// </summary>
[Folder("profile/words")]
public sealed class BlockedWords : ContentRecord, IChecked
{
    public const string ResourceName = "slang";

    public List<string> words = [];

    string[]? _normalized;

    /// <summary>Without any words all names are refused, so that a lost list is noticed.</summary>
    public bool AreIn(string name)
    {
        _normalized ??= [.. words.Select(DisplayNames.Normalize)];
        string plain = DisplayNames.Normalize(name);
        return _normalized.Length == 0
            || Array.Exists(_normalized, word => plain.Contains(word, StringComparison.Ordinal));
    }

    public void Check(ContentCheck check) =>
        check.That(words.TrueForAll(static word => word.Trim().Length > 2), words.Count, name: nameof(words));
}
