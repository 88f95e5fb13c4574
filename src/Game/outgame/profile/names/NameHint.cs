using Engine;
using OutGame.Backend;

/// <summary>What is wrong with a name, in words for the player.</summary>
/// <param name="Key">The key of the text.</param>
/// <param name="NoticeSeconds">
/// Seconds for which the hint is shown in front of everything; 0 when it stands below the field.
/// </param>
public sealed record NameHint(string Key, float NoticeSeconds = 0)
{
    public static readonly NameHint TooLong = new("profile_name_too_long"),
        Blanks = new("profile_name_no_whitespace"),
        Same = new("profile_name_same_as_current"),
        Failed = new("profile_name_update_failed");
    public static readonly NameHint TooPoor = new("UI_InsufficientShineCrystal_Info", NoticeSeconds: 2);

    static readonly NameHint _notHere = new("profile_name_extended_requires_dev"),
        _taken = new("profile_name_taken", NoticeSeconds: 2.5f);

    /// <summary>Checks a name while the player types. Null if nothing is wrong with it.</summary>
    public static NameHint? WhileTyping(string name) =>
        name.Length == 0 ? null
        : DisplayNames.IsTooLong(name) ? TooLong
        : CheckLetters(name, new(DisplayNameCharPolicy.GetInvalidCharsHintKey));

    /// <summary>
    /// Checks a name when the player confirms it. Blocked words are only looked for now: while typing, he could try out
    /// how to get around them.
    /// </summary>
    public static NameHint? WhenConfirmed(string name)
    {
        var badLetters = new NameHint(DisplayNameCharPolicy.GetInvalidCharsHintKey, NoticeSeconds: 2);
        if (name.Length == 0)
            return new("profile_name_required");
        if (DisplayNames.IsTooLong(name))
            return TooLong;
        if (Game.Of<Content>().Get<BlockedWords>(BlockedWords.ResourceName).AreIn(name))
            return badLetters;
        return CheckLetters(name, badLetters);
    }

    /// <param name="name">The name that the server has refused.</param>
    public static NameHint Of(BackendApiException refusal, string name)
    {
        if (refusal.Code == "ALREADY_EXISTS" || Has("DISPLAY_NAME_TAKEN"))
            return _taken;
        if (Has("DISPLAY_NAME_TOO_SHORT"))
            return new("profile_name_too_short");
        if (Has("DISPLAY_NAME_TOO_LONG"))
            return TooLong;
        if (
            Has("DISPLAY_NAME_INSUFFICIENT_STARGEM")
            || refusal.Code == "FAILED_PRECONDITION"
                && refusal.RawBody.Contains("StarGem", StringComparison.OrdinalIgnoreCase)
        )
            return TooPoor;
        if (!Has("DISPLAY_NAME_INVALID_CHARS") && refusal.Code != "INVALID_ARGUMENT")
            return Failed;
        if (DisplayNameCharPolicy.ContainsWhitespace(name))
            return Blanks;
        if (!DisplayNameCharPolicy.ContainsExtendedScalars(name))
            return new(DisplayNameCharPolicy.GetInvalidCharsHintKey);
        return DisplayNameCharPolicy.IsServerExtendedDisplayNameAllowed ? new("profile_name_refused") : _notHere;

        bool Has(string detail) => refusal.RawBody.Contains($"\"code\":\"{detail}\"", StringComparison.Ordinal);
    }

    static NameHint? CheckLetters(string name, NameHint badLetters) =>
        DisplayNameCharPolicy.ContainsWhitespace(name) ? Blanks
        : DisplayNameCharPolicy.IsAllowed(name) ? null
        : IsForOthers(name) ? _notHere
        : badLetters;

    /// <summary>Whether the name has letters that are only allowed on other release channels.</summary>
    static bool IsForOthers(string name) =>
        !DisplayNameCharPolicy.IsServerExtendedDisplayNameAllowed
        && DisplayNameCharPolicy.ContainsExtendedScalars(name);
}
