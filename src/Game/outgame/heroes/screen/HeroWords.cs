using System.Text.RegularExpressions;
using Engine;

/// <summary>Shows texts about heroes. The hero fills in his own numbers, which are highlighted.</summary>
static partial class HeroWords
{
    /// <param name="key">Null empties it.</param>
    /// <param name="fill">Fills the hero's numbers into the text. Null for a text without any.</param>
    /// <param name="isLit">Whether numbers have a colour of their own.</param>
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

    /// <summary>
    /// Finds the numbers in a text, such as "0.7", "0,7" or "30 %", but not the stop after them, nor names such as
    /// E100.
    /// </summary>
    [GeneratedRegex(@"(?<![A-Za-z\d.])\d+([.,]\d+)*(\s?%)?")]
    private static partial Regex Number();
}
