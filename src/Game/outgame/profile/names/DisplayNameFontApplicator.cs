using Engine;

/// <summary>Shows players' names. All screens use it, so that names look the same everywhere.</summary>
public static class DisplayNameFontApplicator
{
    /// <param name="name">
    /// The name as the player wrote it: tags in it have no effect. Without a name, he is called an adventurer.
    /// </param>
    public static void SetDisplayNameText(Text label, string name)
    {
        label.isPlain = true;
        if (string.IsNullOrWhiteSpace(name))
            label.Show("profile_default_displayname_placeholder");
        else
            label.Value = name;
    }
}
