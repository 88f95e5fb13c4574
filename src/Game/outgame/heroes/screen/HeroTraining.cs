using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>Spends fragments: they win a hero, and later light his five lamps, one for each breakthrough.</summary>
public sealed class HeroTraining : Component
{
    const float LampDistance = 144;

    public required CharacterSelectUIController controller;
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

    /// <summary>The lamp that was tapped. Null for the next one to light.</summary>
    int? _lamp;

    /// <summary>The hero who was won here last.</summary>
    PlayerType? _won;
    bool _wasSpending;

    /// <summary>Whether the server hasn't answered the last press yet.</summary>
    public bool IsSpending => UnLockBTN.IsWaiting || BreakThroughBTN.IsWaiting;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    /// <summary>
    /// Whether this hero was just won in the lesson about heroes. The save may say so only after the next answer of the
    /// server, but the lesson goes on.
    /// </summary>
    public bool HasLessonWon(PlayerType hero) => hero == _won && !Save.IsHeroPickUpTutorialDone;

    /// <summary>
    /// The player's fragments, without those that are being spent: the save still counts them until the answer.
    /// </summary>
    public int OwnedFragments(PlayerType hero) =>
        IsSpending && hero == _purchase.Hero ? _purchase.FragmentsLeft : Save.GetFragmentCount(hero);

    public bool CanUnlock(PlayerType hero) =>
        !controller.IsUnlocked(hero) && OwnedFragments(hero) >= Heroes.GetUnlockFragmentCost(hero);

    public bool CanBreakthrough(PlayerType hero)
    {
        if (!controller.IsUnlocked(hero))
            return false;
        int level = CharacterSelectUIController.LevelOf(hero);
        return level < HeroPrices.MostBreakthroughs && OwnedFragments(hero) >= Heroes.GetBreakthroughCost(hero, level);
    }

    public void Refresh()
    {
        PlayerType hero = controller.Selection;
        bool isWon = controller.IsUnlocked(hero);
        int level = CharacterSelectUIController.LevelOf(hero);
        int owned = OwnedFragments(hero);
        unlockButton.Object.IsOn = !isWon && !controller.IsPicking;
        breakthroughButton.Object.IsOn =
            isWon && !controller.IsPicking && !controller.wardrobe.IsOffering && level < HeroPrices.MostBreakthroughs;
        unlockButton.isPressable = !IsSpending && CanUnlock(hero);
        breakthroughButton.isPressable = !IsSpending && CanBreakthrough(hero);
        ShowPrice(unlockCostText, "heroes.recruit", Heroes.GetUnlockFragmentCost(hero));
        ShowPrice(breakthroughCostText, "hero.raise", Heroes.GetBreakthroughCost(hero, level));
        ShowLampText();

        void ShowPrice(Text text, string sentence, int price) =>
            text.Show(sentence, owned < price ? $"<missing>{owned}</missing>" : $"{owned}", price);
    }

    /// <param name="lamp">From 0.</param>
    public void ShowLamp(int lamp)
    {
        _lamp = lamp;
        if (lamp >= CharacterSelectUIController.LevelOf(controller.Selection))
            PopupCanvasManager.Instance.ShowSystemMessageType2("hero.lamps", SystemMessages.UsualSeconds);
        ShowLampText();
        if (controller.views.View == HeroView.Heroes)
            controller.views.Show(HeroView.About);
    }

    /// <summary>Forgets the tapped lamp, since another hero is shown now.</summary>
    public void Begin() => _lamp = null;

    /// <summary>Lets a locked button show the item that the player lacks.</summary>
    internal static void TellWhenLocked(Button button, Func<ItemIDType?> missing) =>
        button.Object.Need<LockedPress>().Pressed += () =>
        {
            if (missing() is { } item)
                PopupCanvasManager.Instance.OpenItemSubPopup(
                    DataManager.Instance.ItemDB.GetItemByID((int)item),
                    button.Object.Get<Box>()
                );
        };

    protected override void Created()
    {
        foreach (Button button in (ReadOnlySpan<Button>)[unlockButton, breakthroughButton])
            TellWhenLocked(button, () => IsSpending ? null : HeroRecords.FragmentOf(controller.Selection));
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
                    Heroes.GetBreakthroughCost(hero, CharacterSelectUIController.LevelOf(hero))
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

    /// <summary>
    /// Refreshes when a purchase begins or ends. Without an answer nothing was bought, and the full count is shown
    /// again.
    /// </summary>
    protected override void Update()
    {
        if (IsSpending == _wasSpending)
            return;
        _wasSpending = IsSpending;
        // A breakthrough that was granted has been reported already. The statistics don't tell refusals apart.
        if (!IsSpending)
            Report(RtActionPhase.Rejected, "fail", "unknown");
        Refresh();
        // Looks are sold only while no fragments are being spent.
        controller.wardrobe.Refresh();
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
        PlayerType hero = controller.Selection;
        _purchase = new(
            hero,
            CharacterSelectUIController.LevelOf(hero),
            Math.Max(0, Save.GetFragmentCount(hero) - price(hero))
        );
        return _purchase;
    }

    void ShowLampText()
    {
        const int Count = HeroPrices.MostBreakthroughs;
        int level = CharacterSelectUIController.LevelOf(controller.Selection),
            lamp = _lamp ?? Math.Min(level, Count - 1);
        if (_lamp is null && level >= Count)
            lampText.Show("hero.at_top");
        else
        {
            PlayerData hero = controller.Hero;
            HeroWords.Show(
                lampText,
                new CharacterInfoEntry(hero).GetBreakthroughDescription(lamp + 1),
                text => hero.prefab.Need<Player>().GetBreakthroughDescription(lamp + 1, text),
                isLit: false
            );
        }
        lampSign.picture = controller.stage.lamps[lamp].lamp.picture;
        // The lamps stand around the middle, at equal distances.
        lampTail.Shift = new((lamp - (Count - 1) / 2f) * LampDistance, 0);
    }

    void Welcome()
    {
        PlayerType hero = _purchase.Hero;
        _won = hero;
        // A player who has left this screen meanwhile finds his new hero here later.
        if (!IsActive)
            return;
        controller.RefreshView();
        PopupCanvasManager.Instance.OpenGetHeroPopup(hero, 0);
    }

    void Celebrate()
    {
        (PlayerType hero, int before, _) = _purchase;
        int now = CharacterSelectUIController.LevelOf(hero);
        Report(RtActionPhase.Confirmed, "ok", null);
        RetentionTelemetry.OnGrowthChanged();
        if (now <= before)
            return;
        GameManager.Instance.RefreshRaisedHero(hero);
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Dictionary);
        if (!IsActive)
            return;
        _lamp = null;
        controller.RefreshView();
        ascendResultUI.Show(hero, before, now, controller.wardrobe.KeptSkin(hero));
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
