using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>Spends fragments: they win a hero, and later light his five lamps, one for each breakthrough.</summary>
public sealed class HeroTraining : Component
{
    const float LampDistance = 144;

    public required HeroSelection selection;
    public required HeroStage stage;
    public required HeroViews views;
    public required PayButton UnLockBTN,
        BreakThroughBTN;
    public required Button unlockButton,
        breakthroughButton;
    public required Text unlockCostText,
        breakthroughCostText;

    /// <summary>
    /// Tells what the next lamp gives, or the one that was tapped. The tail of its bubble points at that lamp.
    /// </summary>
    public required Text lampText;
    public required Box lampTail;

    /// <summary>Looks like that lamp, and so tells whether the hero has what the words promise.</summary>
    public required Image lampSign;
    public required AscendResultUI ascendResultUI;

    RtOp? _reported;

    /// <summary>What the last press pays for. It is still needed when the answer has come.</summary>
    Purchase _purchase;

    /// <summary>The lamp that was tapped, and whose it is. Null for the next one to light.</summary>
    (PlayerType Hero, int Lamp)? _tapped;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    /// <summary>
    /// The player's fragments, without those that are being spent: the save still counts them until the answer.
    /// </summary>
    public int OwnedFragments(PlayerType hero) =>
        selection.IsSpending && hero == _purchase.Hero ? _purchase.FragmentsLeft : Save.GetFragmentCount(hero);

    public bool CanGrow(PlayerType hero) => HeroNews.CanGrow(hero, selection.IsUnlocked(hero), OwnedFragments(hero));

    public void Show()
    {
        PlayerType hero = selection.Type;
        bool isWon = selection.IsUnlocked(hero);
        int level = HeroSelection.LevelOf(hero),
            owned = OwnedFragments(hero);
        unlockButton.Object.IsOn = !isWon && !selection.IsPicking;
        breakthroughButton.Object.IsOn =
            isWon && !selection.IsPicking && selection.Offer is null && level < HeroPrices.MostBreakthroughs;
        unlockButton.isPressable = breakthroughButton.isPressable = !selection.IsSpending && CanGrow(hero);
        ShowPrice(unlockCostText, "heroes.recruit", Heroes.GetUnlockFragmentCost(hero));
        ShowPrice(breakthroughCostText, "hero.raise", Heroes.GetBreakthroughCost(hero, level));
        ShowLamp(level);

        void ShowPrice(Text text, string sentence, int price) =>
            text.Show(sentence, owned < price ? $"<missing>{owned}</missing>" : $"{owned}", price);
    }

    protected override void Created()
    {
        foreach (Button button in (ReadOnlySpan<Button>)[unlockButton, breakthroughButton])
            button
                .Object.Need<LockedPress>()
                .Tell(() => selection.IsSpending ? null : HeroRecords.FragmentOf(selection.Type));
        stage.LampTapped += Tap;
        UnLockBTN.WhenPressed(
            () => HeroPurchases.Winning(BeginPurchase(static hero => Heroes.GetUnlockFragmentCost(hero)).Hero),
            HeroPurchases.Win,
            (_, _) => Welcome(),
            refused: WelcomeOrRead
        );
        BreakThroughBTN.WhenPressed(
            () =>
            {
                Purchase begun = BeginPurchase(static hero =>
                    Heroes.GetBreakthroughCost(hero, HeroSelection.LevelOf(hero))
                );
                _reported = RetentionTelemetry.BeginAction(
                    RtAction.CharacterBreakthrough,
                    begun.Hero.ToString().ToLowerInvariant()
                );
                return HeroPurchases.Raising(begun.Hero, begun.LevelBefore);
            },
            HeroPurchases.Raise,
            (_, _) => Celebrate(),
            refused: ReadFragments
        );
    }

    protected override void Enabled() => _tapped = null;

    /// <summary>
    /// Refreshes when a purchase begins or ends. Without an answer nothing was bought, and the full count is shown
    /// again.
    /// </summary>
    protected override void Update()
    {
        bool isSpending = UnLockBTN.IsWaiting || BreakThroughBTN.IsWaiting;
        if (isSpending == selection.IsSpending)
            return;
        selection.IsSpending = isSpending;
        // A breakthrough that was granted has been reported already. The statistics don't tell refusals apart.
        if (!isSpending)
            Report(RtActionPhase.Rejected, "fail", "unknown");
        selection.Refresh();
    }

    /// <param name="lamp">From 0.</param>
    void Tap(int lamp)
    {
        _tapped = (selection.Type, lamp);
        if (lamp >= HeroSelection.LevelOf(selection.Type))
            SystemMessages.Refuse("hero.lamps");
        if (views.View == HeroView.Heroes)
            views.Show(HeroView.About);
        selection.Refresh();
    }

    /// <summary>Reports once how the press has ended.</summary>
    void Report(string phase, string result, string? reason)
    {
        if (_reported is { } action)
            RetentionTelemetry.ReportAction(action, phase, result, reason, RtAuthority.ServerSnapshot);
        _reported = null;
    }

    Purchase BeginPurchase(Func<PlayerType, int> price)
    {
        PlayerType hero = selection.Type;
        _purchase = new(hero, HeroSelection.LevelOf(hero), Math.Max(0, Save.GetFragmentCount(hero) - price(hero)));
        return _purchase;
    }

    void ShowLamp(int level)
    {
        const int Count = HeroPrices.MostBreakthroughs;
        if (_tapped?.Hero != selection.Type)
            _tapped = null;
        int lamp = _tapped?.Lamp ?? Math.Min(level, Count - 1);
        if (_tapped is null && level >= Count)
            lampText.Show("hero.at_top");
        else
        {
            PlayerData record = selection.Hero;
            HeroWords.Show(
                lampText,
                new CharacterInfoEntry(record).GetBreakthroughDescription(lamp + 1),
                text => record.prefab.Need<Player>().GetBreakthroughDescription(lamp + 1, text),
                isLit: false
            );
        }
        lampSign.picture = stage.lamps[lamp].lamp.picture;
        // The lamps stand around the middle, at equal distances.
        lampTail.Shift = new((lamp - (Count - 1) / 2f) * LampDistance, 0);
    }

    void Welcome()
    {
        PlayerType hero = _purchase.Hero;
        selection.Won = hero;
        // A player who has left this screen meanwhile finds his new hero here later.
        if (!IsActive)
            return;
        selection.Refresh();
        PopupCanvasManager.Instance.OpenGetHeroPopup(hero, 0);
    }

    void Celebrate()
    {
        (PlayerType hero, int before, _) = _purchase;
        int now = HeroSelection.LevelOf(hero);
        Report(RtActionPhase.Confirmed, "ok", null);
        RetentionTelemetry.OnGrowthChanged();
        if (now <= before)
            return;
        GameManager.Instance.RefreshRaisedHero(hero);
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Dictionary);
        if (!IsActive)
            return;
        _tapped = null;
        selection.Refresh();
        ascendResultUI.Show(hero, before, now, HeroSelection.KeptSkin(hero));
    }

    bool WelcomeOrRead(string reason)
    {
        if (!LocalHeroes.TryUnlockRefused(_purchase.Hero))
            return ReadFragments(reason);
        Welcome();
        return true;
    }

    /// <summary>They may have been spent on another device. The reason itself is told by the button.</summary>
    static bool ReadFragments(string reason)
    {
        RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Character);
        return false;
    }

    /// <param name="LevelBefore">The hero's breakthroughs until now.</param>
    /// <param name="FragmentsLeft">His fragments once the price is paid.</param>
    readonly record struct Purchase(PlayerType Hero, int LevelBefore, int FragmentsLeft);
}
