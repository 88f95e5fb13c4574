using OutGame.Auth;

/// <summary>
/// Which letters this player's name may have. For testers of the "qa" channel only Korean and English ones.
/// </summary>
public static class DisplayNameCharPolicy
{
    public static bool IsServerExtendedDisplayNameAllowed =>
        ReleaseChannelContext.Channel == "live" || ReleaseChannelGate.AllowDevOrAbove();

    /// <summary>The key of the text that explains to a player which letters he can use.</summary>
    public static string GetInvalidCharsHintKey =>
        IsServerExtendedDisplayNameAllowed ? "profile_name_invalid_chars_extended" : "profile_name_invalid_chars";

    /// <param name="name">Without blanks around it.</param>
    public static bool IsAllowed(string name) => DisplayNames.HasOnlyLetters(name, IsServerExtendedDisplayNameAllowed);

    public static bool ContainsExtendedScalars(string name) =>
        name.Any(static letter =>
            DisplayNames.IsLatin(letter) || DisplayNames.IsCyrillic(letter) || DisplayNames.IsEastAsian(letter)
        );

    public static bool ContainsWhitespace(string name) => name.Any(char.IsWhiteSpace);
}
