/*
 * Picks a hero's title by his breakthrough level and puts its key, found through
 * CharacterInfoEntry, into a Text.
 */
using Engine;

/// <summary>Beside his name a hero has a title. Breakthroughs change it twice.</summary>
public static class CharacterSubNameLocalization
{
    const int Second = 2,
        Third = 5;

    /// <summary>
    /// Levels 2 to 4 give 1, and 5 or more give 2.
    /// </summary>
    public static int GetSubNameTier(int breakthroughLevel) =>
        breakthroughLevel >= Third ? 2
        : breakthroughLevel >= Second ? 1
        : 0;

    public static void ApplyTo(Text text, CharacterInfoEntry entry, int breakthroughLevel) =>
        ApplyTo(text, entry.GetSubName(breakthroughLevel));

    public static void ApplyTo(Text text, string? name)
    {
        // Without a key, an earlier title is cleared.
        if (name is null)
            text.Value = "";
        else
            text.Show(name);
    }
}
