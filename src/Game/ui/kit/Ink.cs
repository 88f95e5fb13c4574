using Engine;

/// <summary>The colours of words that a screen changes by itself.</summary>
static class Ink
{
    /// <summary>For words on paper, gold and other light grounds.</summary>
    public static Color OnLight { get; } = Color.Parse("#3a2348");
}
