using Engine;
using static PassService;

/// <summary>Fills the list of passes: at once with what is known, and then with what the server says.</summary>
public sealed class PassEnterPopupsController : Component
{
    public required Rows slotContainer;
    public required Faces faces;
    public required UiSpriteCatalog uiSpriteCatalog;

    /// <summary>The number of the last request. Answers to earlier ones come too late.</summary>
    int _requestVersion;

    public void Open()
    {
        _requestVersion++;
        if (!TryGetCachedBattlePassList(out List<BattlePassListEntry>? known))
        {
            // Without an answer nothing is shown.
            faces.Ask(
                slotContainer,
                static _ => Game.Own<PassReads>().ReadList(forceRefresh: false),
                passes => SaveCacheAndRedraw(passes!)
            );
            return;
        }
        faces.Show(ListFace.None);
        slotContainer.Object.IsOn = true;
        Redraw(known);
        Read().Watch("reading the passes");
    }

    /// <summary>Called when a reward was taken, or a pass was looked at.</summary>
    public void RefreshFromServerThenRedraw()
    {
        if (Object.Need<PassEnterPopupsPopupUI>().IsOpen)
            Read().Watch("reading the passes");
    }

    protected override void Disabled() => _requestVersion++;

    async Task Read()
    {
        int request = ++_requestVersion;
        List<BattlePassListEntry>? passes = await GetBattlePassListAsync(forceRefresh: false);
        if (passes is not null && request == _requestVersion)
            SaveCacheAndRedraw(passes);
    }

    void SaveCacheAndRedraw(List<BattlePassListEntry> passes)
    {
        PassReads.Keep(passes);
        Redraw(passes);
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Pass);
    }

    void Redraw(List<BattlePassListEntry> passes) =>
        slotContainer.Show(passes, (PassEnterSlot slot, BattlePassListEntry pass) =>
            slot.Setup(pass, uiSpriteCatalog, OnPassSlotClicked)
        );

    void OnPassSlotClicked(string passId)
    {
        _requestVersion++;
        PopupCanvasManager.Instance.OpenPassUIBattlePass(passId, openPurchaseConfirmBattlePass: false);
    }
}
