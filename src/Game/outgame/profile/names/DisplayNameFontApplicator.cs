using Engine;

/// <summary>The one way to show a player's name. Its letters come from whichever font has them.</summary>
public static class DisplayNameFontApplicator
{
    /// <param name="name">As it was written, without meaning for any marks. Whoever has none is an adventurer.</param>
    public static void SetDisplayNameText(Text label, string? name)
    {
        label.isPlain = true;
        if (string.IsNullOrWhiteSpace(name))
            label.Show("profile_default_displayname_placeholder");
        else
            label.Value = name;
    }
}
