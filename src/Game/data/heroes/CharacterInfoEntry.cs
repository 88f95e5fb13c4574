using Engine;

/// <summary>
/// The keys of all texts about a hero. The texts lie in content/texts/heroes, and the key of a missing one is null.
/// </summary>
public sealed class CharacterInfoEntry(PlayerData hero)
{
    readonly string _name = $"hero.{hero.playerType}".ToLowerInvariant();

    public PlayerType playerType => hero.playerType;
    public string displayName => _name;

    /// <summary>The paragraphs of the hero's story.</summary>
    public IReadOnlyList<string> storyDescription => [.. new[] { Find("story"), Find("story-2") }.OfType<string>()];
    public string? passiveDescription => Find("passive");
    public string? activeDescription => Find("active");
    public BlessSourceTag passiveSourceTags => hero.passiveSourceTags;
    public BlessSourceTag activeSourceTags => hero.activeSourceTags;

    /// <summary>One line about how the hero fights.</summary>
    public string? PlayDescription => Find("play");

    /// <summary>The hero's title, which changes with his breakthroughs.</summary>
    public string? GetSubName(int breakthroughLevel) =>
        CharacterSubNameLocalization.GetSubNameTier(breakthroughLevel) switch
        {
            2 => Find("title-5") ?? Find("title-2") ?? Find("title"),
            1 => Find("title-2") ?? Find("title"),
            _ => Find("title"),
        };

    public string? GetBreakthroughDescription(int level) => Find($"breakthrough-{level}");

    public BlessSourceTag GetBreakthroughSourceTags(int level) =>
        hero.breakthroughSourceTags.ElementAtOrDefault(level - 1);

    /// <summary>
    /// What the hero lends to another one. The text has a blank for <see cref="GetSupportPassiveValue"/>.
    /// </summary>
    public string? GetSupportPassiveDescription(int level) =>
        level is >= 0 and <= HeroPrices.MostBreakthroughs ? Find("lends") : null;

    public float GetSupportPassiveValue(int level) => Lent?.valuesByLevel.ElementAtOrDefault(level) ?? 0;

    /// <summary>Some heroes lend nothing.</summary>
    public bool CanLend => Lent is not null;

    SupportPassive? Lent =>
        Game.Of<Content>().All<SupportPassive>().FirstOrDefault(passive => passive.hero == playerType);

    string? Find(string part) => Game.Of<Content>().Find<TextRecord>($"{_name}.{part}")?.Name;
}
