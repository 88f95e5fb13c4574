using Engine;

/// <summary>
/// The second page of the border's window: the blessings and cards that the season gives to every party, the switch for
/// practice, and the button that begins the fight.
/// </summary>
public sealed class RaidLoadoutView : Component
{
    public required Text countText,
        deployText;
    public required BorderBlockadeBlessSlotClick[] blessings;

    /// <summary>The text of each card. Its parent is the paper on which it is written.</summary>
    public required Text[] cards;
    public required Toggle practice;
    public required Button deploy;

    public void Show(BorderBlockadeSeasonConfig? season, RaidWish wish)
    {
        List<BorderBlockadeBlessEntry> entries = season?.ResolveBlessEntries() ?? [];
        countText.Show("UI_SelectBlessingsCount", entries.Count);
        for (int i = 0; i < blessings.Length; i++)
            blessings[i].Bind(BorderBlockadeRaidLoadout.CreateTaggedInstance(entries.ElementAtOrDefault(i)));
        List<KarmaCardEffect> gains = season?.fixedKarmaEffects ?? [];
        for (int i = 0; i < cards.Length; i++)
        {
            KarmaCardEffect? gain = gains.ElementAtOrDefault(i);
            cards[i].Object.Parent!.IsOn = gain is not null; // Each text lies on its paper.
            if (gain is not null)
                cards[i]
                    .WriteBy(() =>
                        BlessingInfoVisController.StripRichText(gain.GetDescription()).Trim().Replace('\n', ' ')
                    );
        }
        ShowWayOut(wish);
    }

    /// <summary>Shows the button that begins the fight. If it can't be pressed, it says what is missing.</summary>
    void ShowWayOut(RaidWish wish)
    {
        bool hasHeroes = wish.Party.Count > 0;
        bool canPay = RaidStart.CanPay(wish.IsPractice);
        if (!hasHeroes)
            deployText.Show("raid.choose_hero");
        else if (!canPay)
            deployText.Show(Price.ShortageOf(ItemIDType.DimensionKey));
        else
            deployText.Show("raid.deploy", $"-{(wish.IsPractice ? 0 : RaidStart.Price.Amount)}");
        deploy.isPressable =
            hasHeroes && canPay && !Game.Own<ModeEntryFlow>().IsUnderWay && RaidStart.IsOpen(wish.Difficulty);
    }
}
