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

    /// <summary>Practice was switched on or off, or an entry has begun or ended.</summary>
    public event Action? Changed;

    static ModeEntryFlow Flow => Game.Own<ModeEntryFlow>();

    public bool IsPractice => practice.isSet;

    public void Show(BorderBlockadePopupController wall)
    {
        List<BorderBlockadeBlessEntry> entries = wall.Config?.ResolveBlessEntries() ?? [];
        countText.Show("UI_SelectBlessingsCount", entries.Count);
        for (int i = 0; i < blessings.Length; i++)
            blessings[i].Bind(BorderBlockadeRaidLoadout.CreateTaggedInstance(entries.ElementAtOrDefault(i)));
        List<KarmaCardEffect> gains = wall.Config?.fixedKarmaEffects ?? [];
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
        ShowWayOut(wall);
    }

    public void Deploy(BorderBlockadePopupController wall) =>
        RaidStart.StartSelectedRunAsync(wall).Watch("going to the border");

    protected override void Created() => practice.Changed += _ => Tell();

    protected override void Enabled() => Flow.Changed += Tell;

    protected override void Disabled() => Flow.Changed -= Tell;

    void Tell() => Changed?.Invoke();

    /// <summary>Shows the button that begins the fight. If it can't be pressed, it says what is missing.</summary>
    void ShowWayOut(BorderBlockadePopupController wall)
    {
        bool hasHeroes = wall.party.Party.Heroes.Count > 0;
        bool canPay = RaidStart.CanPay(IsPractice);
        if (!hasHeroes)
            deployText.Show("raid.choose_hero");
        else if (!canPay)
            deployText.Show(Price.ShortageOf(ItemIDType.DimensionKey));
        else
            deployText.Show("raid.deploy", $"-{(IsPractice ? 0 : RaidStart.Price.Amount)}");
        deploy.isPressable = hasHeroes && canPay && !Flow.IsUnderWay && RaidStart.IsOpen(wall.Difficulty);
    }
}
