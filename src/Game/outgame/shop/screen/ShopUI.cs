using System.Numerics;
using Engine;

/// <summary>
/// Zeriz's shop in the camp: four pages, with the player's money above them and their tabs below. Everything on a page
/// keeps itself up to date; each page is made when it is first opened.
/// </summary>
public sealed class ShopUI : PopupUI
{
    const float TurnSeconds = 0.2f;

    public required Button shopTabButton,
        membershipTabButton,
        packageTabButton,
        currencyTabButton;
    public required Box pages;

    /// <summary>The pages in the order of <see cref="ShopTab"/>.</summary>
    public required Template[] pageTemplates;

    readonly Dictionary<ShopTab, SceneObject> _made = [];
    ShopTab? _openWithTab;

    public ShopTab CurrentTab { get; private set; }

    /// <summary>
    /// The tab of the open page, and not the close button: one press too many after the last free box must not close
    /// the shop.
    /// </summary>
    public override Touchable? FirstForKeys => ButtonOf(CurrentTab);

    public static bool IsMembershipShopTabUnlocked() =>
        CampUnlocks.HighestCleared >= CampUnlocks.Stage3ContentUnlockStageIndex;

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

    public void ResetSummonScrollToTop() => Find<SummonPage>()?.sections.MoveTo(Vector2.Zero);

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
        foreach (ShopTab tab in Enum.GetValues<ShopTab>())
            ButtonOf(tab).Authored += () => SetActiveTab(tab);
    }

    protected override void Enabled()
    {
        base.Enabled();
        ShopNews.Changed += RefreshPins;
        RefreshPins();
    }

    protected override void Disabled()
    {
        ShopNews.Changed -= RefreshPins;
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
        DoorOf(ShopTab.Membership).IsLocked = !IsMembershipShopTabUnlocked();
        SetActiveTab(_openWithTab ?? ShopTab.Summon);
        ResetSummonScrollToTop();
        ShopManager shop = ShopManager.Instance;
        shop.Gems.Read().Watch("asking for the gems of the day");
        shop.Box.Read().Watch("asking for the free box");
        shop.Tickets.ReadOnce().Watch("asking for the tickets of the day");
        // After the last day of one board there is another.
        bool isOver = shop.Banners.First?.IsExpired() == true;
        if (isOver || !shop.Banners.IsFetched)
            shop.Banners.Read(force: isOver).Watch("asking for the boards of prizes");
    }

    protected override void Shown() => _made[CurrentTab].GetInChildren<ShopSectionReveal>()?.Play();

    Button ButtonOf(ShopTab tab) =>
        tab switch
        {
            ShopTab.Membership => membershipTabButton,
            ShopTab.Package => packageTabButton,
            ShopTab.Currency => currencyTabButton,
            _ => shopTabButton,
        };

    ShopDoor DoorOf(ShopTab tab) => ButtonOf(tab).Object.Need<ShopDoor>();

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
        bool isLocked = wished == ShopTab.Membership && !IsMembershipShopTabUnlocked();
        ShopTab target = isLocked ? ShopTab.Summon : wished;
        bool isTurned = IsOpen && target != CurrentTab;
        CurrentTab = target;
        if (!_made.ContainsKey(target))
            _made[target] = pageTemplates[(int)target].Copy(pages.Object);
        foreach ((ShopTab tab, SceneObject page) in _made)
            page.IsOn = tab == target;
        foreach (ShopTab tab in Enum.GetValues<ShopTab>())
            DoorOf(tab).Show(tab == target);
        if (isTurned)
            Turn(_made[target]);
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
        where T : Component
    {
        foreach (SceneObject page in _made.Values)
            if (page.Get<T>() is { } found)
                return found;
        return null;
    }

    void RefreshPins()
    {
        DoorOf(ShopTab.Summon).HasNews = ShopNews.HasBox;
        DoorOf(ShopTab.Membership).HasNews = ShopNews.HasGems;
        DoorOf(ShopTab.Package).HasNews = ShopNews.HasSupply;
    }
}
