using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>The exchange: a page for each kind of coin, what the player has of it, and what it buys today.</summary>
public sealed class ExchangePopupUI : PopupUI
{
    public required Text ownedCurrency,
        remainTime;

    /// <summary>Says where the coins come from. Without any, the page would look dead.</summary>
    public required Text source;

    /// <summary>The paper on which that is written.</summary>
    public required Box paper;
    public required ScrollView offers,
        tabs;
    public required Template pageTab,
        section;
    public required ExchangeScales scales;
    public required Faces faces;

    readonly List<ExchangeTab> _tabs = [];
    readonly List<ExchangeSection> _sections = [];
    readonly List<ExchangeExtraPage> _extras = [];
    ExchangeWish? _wish;
    ExchangeSlot? _chosen;

    /// <summary>The name of the page that the player has chosen, and of the one that he has seen last.</summary>
    string? _selected,
        _shown;

    /// <summary>The page that is shown, as the server has told it last.</summary>
    ExchangeShopPageData? _page;

    /// <summary>The page that the player has chosen; null while there is none.</summary>
    public ExchangeShopPageData? Selected => Exchange.Pages.FirstOrDefault(page => page.PageId == _selected);

    /// <summary>
    /// The offer that was chosen last, and not the way out: one press too many after a purchase must not close the
    /// exchange.
    /// </summary>
    public override Touchable? FirstForKeys =>
        _chosen?.Object.Get<Button>() is { IsInReach: true } offer ? offer : null;

    static ExchangeCatalogue Exchange => ShopManager.Instance.Exchange;

    // Made when first used, since the fields are filled only by then.
    ExchangeTimes Times => field ??= new(Exchange, remainTime);
    ExchangeChoice Choice => field ??= new(Exchange, scales);

    /// <summary>
    /// Turns to the page of an event, which is found by whatever isn't blank. If the page isn't there yet, the exchange
    /// turns to it as soon as it is, even if it was closed in between.
    /// </summary>
    public void OpenWithEventCoinShopTab(
        string? preferredCostItemId,
        string? preferredCurrencyAccountId,
        string? preferredPageId
    )
    {
        _wish = new(preferredCostItemId, preferredCurrencyAccountId, preferredPageId);
        if (IsOpen)
            ShowPages();
    }

    protected override void Enabled()
    {
        base.Enabled();
        ShopManager.Instance.Exchange.Changed += ShowPages;
        ItemManager.Instance.OnItemCountChanged += OnItemCountChanged;
    }

    protected override void Disabled()
    {
        ShopManager.Instance.Exchange.Changed -= ShowPages;
        ItemManager.Instance.OnItemCountChanged -= OnItemCountChanged;
        Choice.Drop();
        base.Disabled();
    }

    protected override void OnOpen()
    {
        _shown = null;
        // Looked for here, since Created comes only after the first opening.
        if (_extras.Count == 0)
            Object.GetAllInChildren(_extras, alsoInactive: true);
        if (Exchange.IsFetched)
        {
            ShowPages();
            Exchange
                .Refresh(
                    force: Exchange.Pages.Any(static page =>
                        page is { Enabled: true, HasEnded: true } or { HasServerCurrencyBalance: true }
                    )
                )
                .Watch("reading the exchange");
        }
        else
            faces.Ask(offers, static _ => Exchange.Read(force: false), _ => ShowPages());
        RewardSettlement
            .RequestRefresh(RewardSettlement.Domain.Persistent | RewardSettlement.Domain.Inventory)
            .Watch("counting what he can pay with");
    }

    protected override void Update()
    {
        // Also closes the question about an offer that has ended.
        if (Times.Look(Clock, _page))
            Exchange.Recount();
    }

    void OnItemCountChanged(ItemIDType item, int count)
    {
        if (_tabs.Exists(tab => tab.Coin == item))
            ShowPages();
    }

    void Select(string page)
    {
        _selected = page;
        _wish = null;
        ShowPages();
    }

    void ShowPages()
    {
        if (!Exchange.IsFetched)
            return;
        List<ExchangeShopPageData> pages = [.. Exchange.Pages.Where(IsTab).OrderBy(static page => page.IsForEvent)];
        ChooseFrom(pages);
        ShowTabs(pages);
        if (Selected is not { } selected)
        {
            ShowNothing();
            return;
        }
        // The last opening may have failed and left its message, and an event may have read the pages since.
        faces.Show(ListFace.None);
        offers.Object.IsOn = true;
        ShowPage(selected);
        // A page that is only refreshed stays where the player has scrolled it.
        if (_shown == _selected)
            return;
        _shown = _selected;
        offers.MoveTo(Vector2.Zero);
        scales.Show(
            selected.Coin,
            selected.Offers.Select(static offer => AccountItems.ItemOf(offer.Reward.ItemKey)).FirstOrDefault()
        );
        tabs.Show(_tabs.First(tab => tab.PageId == _selected).Object.Need<Box>());
    }

    /// <summary>Turns to the page that is wished for. Otherwise the chosen one stays, as long as it is there.</summary>
    void ChooseFrom(List<ExchangeShopPageData> pages)
    {
        if (_wish?.Find(pages.FindAll(static page => page.IsForEvent)) is { } wished)
        {
            _selected = wished.PageId;
            _wish = null;
        }
        if (!pages.Exists(page => page.PageId == _selected))
            _selected = pages.FirstOrDefault()?.PageId;
    }

    void ShowNothing()
    {
        faces.Show(ListFace.Empty);
        offers.Object.IsOn = false;
        paper.Object.IsOn = false;
        ownedCurrency.Value = "";
        remainTime.Value = "";
        _page = null;
    }

    bool IsTab(ExchangeShopPageData page) =>
        page.IsOpen
        && (page.IsForEvent || page.IsOf(ExchangePage.UniversalFragments))
        && !_extras.Exists(extra => extra.page == page.PageId);

    void ShowTabs(List<ExchangeShopPageData> pages)
    {
        foreach (ExchangeTab tab in _tabs)
            if (!tab.IsLeaving && !pages.Exists(page => page.PageId == tab.PageId))
                tab.Leave();
        for (int place = 0; place < pages.Count; place++)
        {
            ExchangeShopPageData page = pages[place];
            ExchangeTab tab = _tabs.Find(tab => tab.PageId == page.PageId)
                ?? _tabs.Find(static tab => !tab.Object.IsOn)
                ?? Add();
            tab.Object.Place = place;
            tab.Object.Name = page.PageId;
            tab.Show(page, page.PageId == _selected, () => Select(page.PageId));
        }

        ExchangeTab Add()
        {
            ExchangeTab made = pageTab.Copy(tabs.content.Object).Need<ExchangeTab>();
            _tabs.Add(made);
            return made;
        }
    }

    void ShowPage(ExchangeShopPageData page)
    {
        _page = page;
        ShowPurse(page);
        Times.Show(page);
        int shown = 0;
        Show(page, null);
        foreach (ExchangeExtraPage extra in _extras)
            if (
                extra.below == page.PageId
                && Exchange.Pages.FirstOrDefault(one => one.PageId == extra.page) is { IsOpen: true } more
            )
                Show(more, extra.title.Name);
        for (int i = shown; i < _sections.Count; i++)
            _sections[i].Object.IsOn = false;

        void Show(ExchangeShopPageData offered, string? title)
        {
            if (shown == _sections.Count)
                _sections.Add(section.Copy(offers.content.Object).Need<ExchangeSection>());
            _sections[shown].Object.IsOn = true;
            _sections[shown++].Show(offered, title, Choose);
        }
    }

    void Choose(ExchangeSlot slot)
    {
        _chosen = slot;
        Choice.Take(slot).Watch("choosing an offer");
    }

    /// <summary>Shows how much the player has of the page's coin. If he has none, he reads where to get some.</summary>
    void ShowPurse(ExchangeShopPageData page)
    {
        ItemIDType? coin = page.Coin;
        int have = ExchangeFunds.SpendableOn(page);
        // Some coins have a text of their own, with their name in the plural.
        string words = $"exchange.owned_{coin}";
        ownedCurrency.Show(
            Game.Of<Texts>().Find(words) is null ? "exchange.owned" : words,
            ExchangeGoods.Sign(coin),
            have,
            ExchangeGoods.NameOf(coin)
        );
        string from = $"item-from.{coin}";
        bool tellsSource = have == 0 && Game.Of<Texts>().Find(from) is not null;
        paper.Object.IsOn = tellsSource;
        if (tellsSource)
            source.Show(from);
    }
}
