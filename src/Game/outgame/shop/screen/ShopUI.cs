using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>
/// Zeriz's shop in the camp: its pages, with the player's money above them and their tabs below. Everything on a page
/// keeps itself up to date; each page is made when it is first opened.
/// </summary>
public sealed class ShopUI : PopupUI
{
    const float TurnSeconds = 0.2f;

    public required Box pages;
    public required ShopDoor[] doors;

    /// <summary>Four of the <see cref="doors"/>, by names that others use.</summary>
    public required Button shopTabButton,
        membershipTabButton,
        packageTabButton,
        currencyTabButton;

    ShopTab? _openWithTab;

    public ShopTab CurrentTab { get; private set; }

    /// <summary>
    /// The tab of the open page, and not the close button: one press too many after the last free box must not close
    /// the shop.
    /// </summary>
    public override Touchable? FirstForKeys => Here.Object.Need<Button>();

    ShopDoor Here => doors.Single(door => door.tab == CurrentTab);

    public static bool IsMembershipShopTabUnlocked() =>
        CampUnlocks.HighestCleared >= CampUnlocks.Stage3ContentUnlockStageIndex;

    public static bool IsUnlocked(ShopTab page) => page != ShopTab.Membership || IsMembershipShopTabUnlocked();

    /// <summary>Asks how many of something to buy for star gems, over whatever screen is open.</summary>
    /// <param name="preferredQuantity">The number that is chosen at first: as many as are missing.</param>
    public static void OpenPurchaseConfirmPopup(ItemIDType itemType, int price, int preferredQuantity = 1) =>
        GemPurchase.Ask(itemType, price, preferredQuantity);

    public void OpenWithCurrencyTab() => OpenWith(ShopTab.Currency);

    /// <summary>
    /// Opens the shop with the memberships. As long as there are none yet, it opens on the first page.
    /// </summary>
    public void OpenWithMembershipTab() => OpenWith(ShopTab.Membership);

    /// <summary>Shows the sections that belong to the present lesson.</summary>
    public void RefreshTutorialVisibility() => Find<SummonPage>()?.RefreshSections();

    public void ResetSummonScrollToTop() => Find<SummonPage>()?.BeginAtTop();

    /// <summary>Draws fragments once, for the lesson about heroes, which pays by itself.</summary>
    /// <returns>Whether something was drawn and shown.</returns>
    public static async Task<bool> TryCharacterFragmentSinglePullForTutorialAsync()
    {
        List<GachaManager.GachaResult>? drawn =
            await GachaManager.Instance.RequestHeroPickUpTutorialFragmentRewardAsync();
        if (drawn is null)
            return false;
        Popups.Get<GachaResultPopup>().ShowResults(drawn, showRetry: false);
        return true;
    }

    protected override void Created()
    {
        base.Created();
        foreach (ShopDoor door in doors)
            door.Object.Need<Button>().Authored += () => SetActiveTab(door.tab);
    }

    protected override void Disabled()
    {
        // The question was about something on one of its pages.
        if (
            PopupCanvasManager.InstanceOrNone?.FindPopup<ExchangeConfirmPopupUI>() is
            { IsDirectPurchase: true } question
        )
            question.Close();
        base.Disabled();
    }

    protected override void OnOpen()
    {
        SetActiveTab(_openWithTab ?? ShopTab.Summon);
        ResetSummonScrollToTop();
        ShopManager shop = ShopManager.Instance;
        foreach (IFreeGift gift in shop.Gifts)
            gift.Read().Watch("asking for a gift in the shop");
        // After the last day of one board there is another.
        bool isOver = shop.Boards.First?.IsExpired() == true;
        if (isOver || !shop.Boards.IsFetched)
            shop.Boards.Read(force: isOver).Watch("asking for the boards of prizes");
    }

    protected override void Shown() => Here.Page?.GetInChildren<ShopSectionReveal>()?.Play();

    void OpenWith(ShopTab tab)
    {
        if (IsOpen)
        {
            SetActiveTab(tab);
            return;
        }
        _openWithTab = tab;
        Open();
        _openWithTab = null;
    }

    void SetActiveTab(ShopTab wished)
    {
        ShopTab target = IsUnlocked(wished) ? wished : ShopTab.Summon;
        bool isTurned = IsOpen && target != CurrentTab;
        CurrentTab = target;
        foreach (ShopDoor door in doors)
            door.Show(door.tab == target, pages);
        if (isTurned && Here.Page is { } page)
            Turn(page);
    }

    /// <summary>Fades the new page in, while its cards rise one after the other.</summary>
    static void Turn(SceneObject page)
    {
        Group group = page.Need<Group>();
        page.Game.Tweens.Kill(group);
        page.Game.Tweens.Run(group, TurnSeconds, part => group.alpha = part).InRealTime();
        page.GetInChildren<ShopSectionReveal>()?.Play();
    }

    T? Find<T>()
        where T : Component =>
        doors.Select(static door => door.Page?.Get<T>()).FirstOrDefault(static part => part is not null);
}
