using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using static GachaManager;

/// <summary>
/// A board of nine prizes with a hero in its middle. Each draw takes a prize away and costs more than the one before.
/// With the hero's own prize the board is over, and a full one begins. This screen shows the board and what the next
/// prize costs; <see cref="PrizeShow"/> shows how it is drawn.
/// </summary>
public sealed class DimensionSummonPopupUI : PopupUI
{
    public required Text titleText,
        timerText,
        summonText,
        currentStarGemText,
        currentCrystalStoneText,
        nextPrice;
    public required Button summonButton,
        infoButton,
        addStarGemButton,
        addCrystalStoneButton;
    public required Image currency;
    public required Box starRow;

    /// <summary>While a draw is under way, the board is locked and the buttons are hidden.</summary>
    public required Group board,
        buttons;

    public required PrizeLight light;
    public required BoardFlash flash;

    public float boardCompleteHoldSeconds = 1;

    TimeLeft? _left;

    /// <summary>The account that looks at the board; null until it is read.</summary>
    string? _viewedBy;

    /// <summary>The board that is shown; null before the first opening.</summary>
    public DimensionBannerData? CurrentBanner { get; private set; }
    public PlayerType CurrentPickupPlayerType { get; private set; }

    DimensionSummonSlotUI[] Slots => light.slots;

    static ShopManager Shop => ShopManager.Instance;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    PrizeShow Drawing => field ??= new(this);
    bool IsOver => CurrentBanner is null || CurrentBanner.GetTimeLeft().IsOver;
    ItemIDType Currency => CurrentBanner?.Currency ?? ItemIDType.CrystalStone;

    /// <summary>The banner as the shop knows it now. Its prices may have changed since the popup was opened.</summary>
    DimensionBannerData? Told =>
        Shop.Boards.All.FirstOrDefault(banner => banner.Id == CurrentBanner?.Id) ?? CurrentBanner;
    Price Price => PriceAfter(Shop.Boards.DrawnFrom(CurrentBanner?.Id).Count);

    public void Prepare(DimensionBannerData banner) => CurrentBanner = banner;

    public void RefreshUI()
    {
        if (CurrentBanner is not { } banner)
        {
            titleText.Show("UI_NoActiveSummon_Info");
            summonButton.isPressable = false;
            return;
        }
        CurrentPickupPlayerType = banner.Hero ?? CurrentPickupPlayerType;
        PlayerDatabase heroes = DataManager.Instance.PlayerDB;
        titleText.isPlain = true;
        if (banner.Hero is { } type && heroes.characterStringDatabase.GetEntry(type) is { } entry)
            titleText.Show(entry.displayName);
        else
            titleText.Value = banner.CharacterType;
        CharacterCardVisuals.ApplyStarVisuals(starRow.Object, banner.GetHeroData()?.starGrade ?? 0);
        currency.picture = ExchangeGoods.PictureOf(Currency);
        addStarGemButton.Object.IsOn = IAPManager.SellsStarGems;
        _left = null;
        RefreshSlotCovers();
        ShowPurse();
    }

    public void RefreshSlotCovers()
    {
        if (CurrentBanner is not { } banner)
            return;
        IReadOnlyList<int> drawn = Shop.Boards.DrawnFrom(banner.Id);
        PlayerData? hero = banner.GetHeroData();
        for (int i = 0; i < Slots.Length; i++)
        {
            DimensionPoolItem? prize = banner.Pool.ElementAtOrDefault(i);
            Slots[i].Object.IsOn = prize is not null;
            if (prize is not null)
                Slots[i].Setup(prize, hero?.GetDisplayIllustration(), drawn.Contains(i));
        }
    }

    /// <summary>Shows what the player can pay with, and what the next prize costs.</summary>
    internal void ShowPurse()
    {
        Price price = Price;
        if (!Drawing.HidesGems)
            currentStarGemText.Value = AnimatedCurrencyDisplay.FormatNumber(RewardSettlement.GetDisplayStarGem());
        currentCrystalStoneText.Value = AnimatedCurrencyDisplay.FormatNumber(price.Owned);
        summonText.Show(
            price.IsPayable ? "prize.draw" : "prize.draw_dear",
            ExchangeGoods.PictureOf(Currency)?.Name ?? "",
            AnimatedCurrencyDisplay.FormatNumber(price.Amount)
        );
        summonButton.isPressable = !IsOver;
        // With the last prize the board is over.
        int drawn = Shop.Boards.DrawnFrom(CurrentBanner?.Id).Count,
            next = PriceAfter(drawn + 1).Amount;
        // Also when it is the same: beside a lone "1", nobody sees that it is a price, and that it rises.
        nextPrice.Object.IsOn = !IsOver && drawn + 1 < Slots.Length;
        nextPrice.Show(
            "prize.next",
            ExchangeGoods.PictureOf(Currency)?.Name ?? "",
            AnimatedCurrencyDisplay.FormatNumber(next)
        );
    }

    /// <summary>Tells the player why nothing was drawn. If he has too few stones, he is offered the rest.</summary>
    /// <param name="result">Null without an answer.</param>
    internal void Refuse(DimensionSummonDrawResultDto? result, RtOp? op)
    {
        if (result is not { Error: PrizeDraws.TooDear })
        {
            PrizeDrawReports.TellFailed(op, wasAnswered: result is not null);
            Refusals.Tell(result?.Error, Refusals.Unanswered);
            return;
        }
        bool isCounted = result.RemainingCurrency >= 0;
        int cost = PriceAfter(result.TotalDrawn).Amount,
            stones = isCounted
                ? (int)Math.Min(int.MaxValue, result.RemainingCurrency)
                : ItemManager.Instance.GetItemCount(Currency);
        PrizeDrawReports.TellShortage(op, Currency, cost, stones, isCounted);
        OfferStones(cost - stones);
    }

    protected override void Created()
    {
        base.Created();
        summonButton.Authored += Draw;
        infoButton.Authored += () => Hub.OpenCharacterInfoPopup(CurrentPickupPlayerType);
        addStarGemButton.Authored += () =>
        {
            Close();
            Hub.OpenShopWithCurrencyTab();
        };
        addCrystalStoneButton.Authored += () => GemPurchase.Ask(Currency);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Shop.Boards.ProgressChanged += BoardChanged;
        Shop.Boards.Changed += BoardChanged;
        UserCurrencyManager.Instance.OnStarGemChanged += ShowPurse;
        ItemManager.Instance.OnItemCountChanged += ShowPurse;
    }

    protected override void Disabled()
    {
        Shop.Boards.ProgressChanged -= BoardChanged;
        Shop.Boards.Changed -= BoardChanged;
        UserCurrencyManager.Instance.OnStarGemChanged -= ShowPurse;
        ItemManager.Instance.OnItemCountChanged -= ShowPurse;
        base.Disabled();
    }

    protected override void Shown()
    {
        PickupCatalystConfidence.Invalidate();
        RefreshUI();
        RetentionTelemetry.ReportContent(
            RtContent.Summon,
            RtContentPhase.Opened,
            CurrentBanner?.Id,
            dedup: RtDedup.Visit
        );
        Run(Co_Begin());
    }

    protected override void Dismissed()
    {
        if (LimitedPackageCampService.IsValidStepUpUsageBanner(CurrentBanner))
            LimitedPackageCampService.NotifyStepUpUsageDetailClosed(_viewedBy);
        _viewedBy = null;
        Drawing.Stop();
    }

    protected override void Update()
    {
        if (CurrentBanner is not { } banner)
            return;
        TimeLeft left = banner.GetTimeLeft();
        if (left == _left)
            return;
        _left = left;
        banner.TellTimeLeft(timerText);
        if (left.IsOver)
            summonButton.isPressable = false;
    }

    /// <param name="drawn">How many prizes are gone.</param>
    Price PriceAfter(int drawn) => new(Currency, Told?.GetCostForRound(drawn) ?? 0);

    void BoardChanged()
    {
        RefreshSlotCovers();
        ShowPurse();
    }

    void ShowPurse(int gems) => ShowPurse();

    void ShowPurse(ItemIDType item, int count)
    {
        if (item == Currency)
            ShowPurse();
    }

    IEnumerator Co_Begin()
    {
        yield return Co_ReadBoards();
        if (!IsOpen)
            yield break;
        _viewedBy = LimitedPackageCampService.ResolveAccountScopeUid();
        if (Currency == ItemIDType.PickupCatalystStone && !Price.IsPayable)
            PickupCatalystConfidence.RefreshFromAuthoritativeReadAsync().Watch("counting catalyst stones");
    }

    /// <summary>Reads which prizes are gone, since the price of the next one depends on it.</summary>
    IEnumerator Co_ReadBoards()
    {
        if (Shop.Boards.IsProgressFetched)
            yield break;
        summonButton.isPressable = false;
        yield return Shop.Boards.ReadProgress();
        BoardChanged();
        if (!Shop.Boards.IsProgressFetched)
            SystemMessages.Refuse(SystemMessages.Unreachable);
    }

    void Draw()
    {
        RtOp? op = RetentionTelemetry.BeginAction(RtAction.SummonPickup, CurrentBanner?.Id);
        // The board may end in the very step in which the player presses.
        if (CurrentBanner is not { } banner || IsOver)
        {
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.Locked);
            return;
        }
        if (Drawing.IsUnanswered)
        {
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.Busy);
            return;
        }
        if (!Shop.Boards.IsProgressFetched)
        {
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.NotReady);
            // The boards could not be read when the popup was opened, but the connection may be back.
            Run(Co_ReadBoards());
            return;
        }
        if (HasTooFewStones(banner.Id, out int stones))
        {
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.Insufficient, $"{Currency}", Price.Amount, stones);
            OfferStones(Price.Amount - stones);
            return;
        }
        Drawing.Begin(banner, op);
    }

    /// <summary>Whether the server would certainly refuse the draw, so that it needn't be asked.</summary>
    bool HasTooFewStones(string board, out int stones)
    {
        bool isKnown = PickupCatalystConfidence.TryGetKnownCount(out stones);
        return EvaluateDimensionSummonPrecheck(
                HasPendingDimensionSummonRecovery(board),
                Currency == ItemIDType.PickupCatalystStone,
                isKnown,
                stones,
                Price.Amount
            ) == DimensionSummonPrecheck.KnownShortage;
    }

    void OfferStones(int missing)
    {
        SystemMessages.Refuse(Price.ShortageOf(Currency));
        LimitedPackageCampService.NotifyPickupReplenishmentRequested(
            CurrentBanner?.Id,
            AccountScopedCacheCoordinator.CurrentGeneration
        );
        GemPurchase.Ask(Currency, Math.Max(1, missing));
    }
}
