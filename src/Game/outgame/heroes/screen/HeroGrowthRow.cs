using Engine;

/// <summary>One breakthrough of a hero: its lamp, and what it gives.</summary>
public sealed class HeroGrowthRow : Component
{
    public required Image ground,
        lamp;
    public required Text words;
    public required SourceTagDisplay tags;
    public required Picture row,
        paper,
        lit,
        next,
        dark;

    /// <summary>
    /// The opacity of the lamp and the ground. The words stay clear, so that everybody can read them.
    /// </summary>
    public float lockedBreakthroughAlpha = 0.5f;

    /// <param name="isNext">True for the step that waits for its fragments.</param>
    public void Show(string? about, Func<string, string> fill, BlessSourceTag brings, bool isReached, bool isNext)
    {
        HeroWords.Show(words, about, fill, isLit: !isNext);
        tags.Show(brings);
        ground.picture = isNext ? paper : row;
        lamp.picture =
            isReached ? lit
            : isNext ? next
            : dark;
        words.color = isNext ? Ink.OnLight : null;
        float alpha = isReached || isNext ? 1 : lockedBreakthroughAlpha;
        ground.tint = Color.White.WithAlpha(alpha);
        lamp.tint = Color.White.WithAlpha(alpha);
    }
}
