/// <summary>Gives developers any card at once, without a level and without a choice.</summary>
public partial class KarmaManager
{
    public List<KarmaPositiveEffect> GetPositiveEffectsForCheat() =>
        [.. cardCatalog.GetAllPositives().OrderBy(card => card.Name, StringComparer.Ordinal)];

    public List<KarmaNegativeEffect> GetNegativeEffectsForCheat() =>
        [.. cardCatalog.GetAllNegatives().OrderBy(card => card.Name, StringComparer.Ordinal)];

    /// <summary>One half of a card is enough. False when nothing has changed.</summary>
    public bool ApplyCardChoiceForCheat(KarmaPositiveEffect? positive, KarmaNegativeEffect? negative)
    {
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return false;
        bool isNegativeGiven = negative is not null && Cards.Give(negative, hero),
            isPositiveGiven = positive is not null && Cards.GiveAgain(positive, hero);
        return isNegativeGiven || isPositiveGiven;
    }
}
