using System.Text.RegularExpressions;
using Engine;

/// <summary>Hero texts are promises: the hero fills in his own numbers, and they stand out.</summary>
static partial class HeroWords
{
    /// <param name="hero">Null empties it.</param>
    public static void ShowName(Text text, CharacterInfoEntry? hero)
    {
        if (hero is null)
            text.Value = "";
        else
            text.Show(hero.displayName);
    }

    /// <param name="key">Null empties it.</param>
    /// <param name="fill">Left out, the text has no numbers of the hero.</param>
    /// <param name="isLit">Numbers have a colour of their own.</param>
    public static void Show(Text text, string? key, Func<string, string>? fill = null, bool isLit = true)
    {
        if (key is null)
            text.Value = "";
        else
            text.WriteBy(() =>
                Light(fill is null ? Game.Of<Texts>().Get(key) : fill(Game.Of<Texts>().Get(key)), isLit)
            );
    }

    static string Light(string text, bool isLit) => isLit ? Number().Replace(text, "<number>$0</number>") : text;

    /// <summary>Finds the numbers in a text. Names such as E100 are none.</summary>
    [GeneratedRegex(@"(?<![\w.])\d[\d.]*%?")]
    private static partial Regex Number();
}
