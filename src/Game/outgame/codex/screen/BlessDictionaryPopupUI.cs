using System.Numerics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The codex, the book of the camp: stories of heroes who belong together, and all blessings.</summary>
public sealed class BlessDictionaryPopupUI : PopupUI
{
    const float OpenSeconds = 0.24f,
        OpenRise = 22,
        OpenScale = 0.96f,
        PageSeconds = 0.18f,
        PageShift = 18;

    public required CodexTab heroTab,
        blessTab;
    public required Rows heroPage,
        blessPage;
    public required Text count;
    public required CodexStory story;

    /// <summary>
    /// Blessings that stay marked as new until the book is closed, though the save doesn't call them new any more.
    /// </summary>
    readonly HashSet<int> _newNow = [];
    List<HeroDictionaryEntry> _entries = [];
    List<Bless> _blessings = [];
    Page _page;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static HeroClaims Claims => Game.Own<HeroClaims>();

    public override void GoBack()
    {
        if (story.Object.IsOn)
            story.Hide();
        else
            base.GoBack();
    }

    /// <summary>Only the button of the first story is gold.</summary>
    public bool IsFirstToClaim(HeroDictionaryEntry entry) => _entries[0] == entry;

    /// <param name="entry">One that has a story. Others have no button for it.</param>
    public void ShowHeroStory(HeroDictionaryEntry entry)
    {
        story.Show(entry);
        Save.TryMarkHeroDictionaryStoryRead(entry.id);
        heroPage.Refresh();
        RefreshDictionaryPins();
    }

    protected override void Created()
    {
        base.Created();
        heroTab.button.Clicked += () => TurnTo(Page.Heroes);
        blessTab.button.Clicked += () => TurnTo(Page.Blessings);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Claims.Changed += ShowHeroes;
    }

    protected override void Disabled()
    {
        Claims.Changed -= ShowHeroes;
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Dictionary);
        base.Disabled();
    }

    protected override void OnOpen()
    {
        _newNow.Clear();
        story.Object.IsOn = false;
        ShowHeroes();
        ShowBlessings();
        Show(Page.Heroes, animate: false);
        ReadBlessings().Watch("reading the known blessings");
        ReadHeroes().Watch("reading the heroes' stories");
    }

    protected override void Shown() =>
        PageMotion.Reveal(contentRoot, new Vector2(0, -OpenRise), OpenScale, OpenSeconds);

    void TurnTo(Page page)
    {
        if (page == _page)
            return;
        PopupCanvasManager.Instance.FindPopup<BlessInfoPopup>()?.Close();
        Show(page, animate: true);
    }

    void Show(Page page, bool animate)
    {
        _page = page;
        bool areHeroes = page == Page.Heroes;
        heroTab.Show(areHeroes, animate);
        blessTab.Show(!areHeroes, animate);
        heroPage.Object.IsOn = areHeroes;
        blessPage.Object.IsOn = !areHeroes;
        if (animate)
        {
            Rows shown = areHeroes ? heroPage : blessPage;
            var from = new Vector2(areHeroes ? -PageShift : PageShift, 0);
            PageMotion.Reveal(shown.Object.Need<Box>(), from, scale: 1, PageSeconds);
        }
        if (!areHeroes)
            Save.ClearBlessDictionaryNewPins();
        ShowCount();
        RefreshDictionaryPins();
    }

    void ShowHeroes()
    {
        // First the stories whose reward can be claimed, then the completed ones.
        _entries =
        [
            .. DataManager.Instance.HeroDictionaryDB.Entries.OrderBy(entry =>
                Save.IsHeroDictionaryCompleted(entry.id) ? 1
                : CodexNews.AreMet(Save.Server, entry) ? 0
                : 2
            ),
        ];
        heroPage.Show(_entries, (HeroDictionarySlotUI row, HeroDictionaryEntry entry) => row.Setup(entry, this));
        ShowCount();
        RefreshDictionaryPins();
    }

    void ShowBlessings()
    {
        _blessings =
        [
            .. DataManager
                .Instance.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool)
                .dropList.Select(static drop => drop.item)
                .OfType<Bless>()
                .OrderBy(one => !Save.IsBlessingDiscovered(one.itemID))
                .ThenBy(static one => one.itemID),
        ];
        _newNow.UnionWith(_blessings.Select(static one => one.itemID).Where(Save.IsBlessingNewForDictionary));
        blessPage.Show(_blessings, (BlessDictionarySlotUI cell, Bless blessing) =>
            cell.Setup(blessing, Save.IsBlessingDiscovered(blessing.itemID), _newNow)
        );
        ShowCount();
    }

    void ShowCount()
    {
        if (_page == Page.Heroes)
            count.Show(
                "codex.count",
                _entries.Count(entry => Save.IsHeroDictionaryCompleted(entry.id)),
                _entries.Count
            );
        else
            count.Show(
                "codex.count",
                _blessings.Count(blessing => Save.IsBlessingDiscovered(blessing.itemID)),
                _blessings.Count
            );
    }

    void RefreshDictionaryPins()
    {
        heroTab.pin.Object.IsOn = CodexNews.HasHeroDictionaryAttention();
        blessTab.pin.Object.IsOn = CodexNews.HasUnseenBlessDictionaryEntry();
    }

    /// <summary>Adds what other devices have found. After a failure the book stays as it is.</summary>
    async Task ReadBlessings()
    {
        ServerAnswer<BlessUnlockResponseFb> told = await BackendClient.Ask(
            BackendClients.Bless.GetUnlocksAsync(forceRefresh: false, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return;
        Save.ApplyBlessUnlockSnapshot(answer.unlockedBlessItemIds, answer.discoveredBlessItemIds, save: false);
        if (!IsActive)
            return;
        ShowBlessings();
        if (_page == Page.Blessings)
            Save.ClearBlessDictionaryNewPins();
        RefreshDictionaryPins();
    }

    async Task ReadHeroes()
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return;
        ServerAnswer<HeroDictionaryStateResponse> told = await BackendClient.Ask(
            BackendClients.HeroDictionary.GetStateAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer || !Save.IsLocalOwnedBy(AuthRuntimeContext.Uid))
            return;
        Save.MergeHeroDictionaryCompletedIds(answer.claimedAchievementIds);
        if (IsActive)
            ShowHeroes();
    }

    enum Page
    {
        Heroes,
        Blessings,
    }
}
