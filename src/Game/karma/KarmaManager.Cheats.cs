/// <summary>Cards for developers, without a level and without a choice.</summary>
public partial class KarmaManager
{
    public List<KarmaPositiveEffect> GetPositiveEffectsForCheat() => [.. (cardCatalog?.GetAllPositives() ?? []).OrderBy(card => card.Name, StringComparer.Ordinal)];
    public List<KarmaNegativeEffect> GetNegativeEffectsForCheat() => [.. (cardCatalog?.GetAllNegatives() ?? []).OrderBy(card => card.Name, StringComparer.Ordinal)];

    /// <summary>One of both is enough.</summary>
    public void ApplyCardChoiceForCheat(KarmaPositiveEffect? positive, KarmaNegativeEffect? negative)
    {
        if (GameManager.Instance?.ActivePlayer is not { } hero) return;
        if (negative is not null) Cards.Give(negative, hero);
        if (positive is not null) Cards.GiveAgain(positive, hero);
    }
}
