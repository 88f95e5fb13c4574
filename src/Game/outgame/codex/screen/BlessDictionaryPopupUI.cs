/*
 * Runs the book, whose two pages share one popup and one count, with a single page on at a time.
 * Opening lays both pages from what the save holds, starts a server read for each and shows the
 * heroes. The tabs lead through TurnTo to Show, which switches the pages. Refresh redraws dots,
 * rows and count after a turn, a finished read, a story that was opened or a change in the claims.
 */
using System.Numerics;
using Engine;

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
    public required CodexHeroes heroPage;
    public required CodexBlessings blessPage;
    public required Text count;
    public required CodexStory story;

    (CodexTab Tab, CodexPage Page)[] Pages => [(heroTab, heroPage), (blessTab, blessPage)];

    static HeroClaims Claims => Game.Own<HeroClaims>();

    public override void GoBack()
    {
        // An open story lies over the book, so going back closes that first and the book only the
        // next time.
        if (story.Object.IsOn)
            story.Hide();
        else
            base.GoBack();
    }

    /// <param name="entry">One that has a story. Others have no button for it.</param>
    public void ShowHeroStory(HeroDictionaryEntry entry)
    {
        story.Show(entry);
        SaveLoadDataManager.Instance.TryMarkHeroDictionaryStoryRead(entry.id);
        Refresh();
    }

    protected override void Created()
    {
        base.Created();
        foreach ((CodexTab tab, CodexPage page) in Pages)
            tab.button.Clicked += () => TurnTo(page);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Claims.Changed += Refresh;
    }

    protected override void Disabled()
    {
        Claims.Changed -= Refresh;
        // What the player saw or claimed here can change the dot in the camp, so that is looked at
        // again.
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Dictionary);
        base.Disabled();
    }

    protected override void OnOpen()
    {
        story.Object.IsOn = false;
        foreach ((_, CodexPage page) in Pages)
        {
            // Lay comes before Show, which refreshes the rows. The read isn't awaited, so the book
            // opens without waiting for the server.
            page.Lay();
            Read(page).Watch("reading the codex");
        }
        Show(heroPage, animate: false);
    }

    protected override void Shown() =>
        PageMotion.Reveal(contentRoot, new Vector2(0, -OpenRise), OpenScale, OpenSeconds);

    void TurnTo(CodexPage page)
    {
        if (page.Object.IsOn)
            return;
        PopupCanvasManager.Instance.FindPopup<BlessInfoPopup>()?.Close();
        Show(page, animate: true);
        // The heroes come in from the left (-18) and the blessings from the right (18).
        var from = new Vector2(page == heroPage ? -PageShift : PageShift, 0);
        PageMotion.Reveal(page.Object.Need<Box>(), from, scale: 1, PageSeconds);
    }

    void Show(CodexPage shown, bool animate)
    {
        foreach ((CodexTab tab, CodexPage page) in Pages)
        {
            tab.Show(page == shown, animate);
            page.Object.IsOn = page == shown;
        }
        // Marking comes before Refresh, so the dot of a page that counts as seen goes out at once.
        shown.MarkSeen();
        Refresh();
    }

    async Task Read(CodexPage page)
    {
        await page.Read();
        // The book may have been closed while the server was asked.
        if (IsActive)
            Refresh();
    }

    void Refresh()
    {
        foreach ((CodexTab tab, CodexPage page) in Pages)
        {
            tab.pin.Object.IsOn = page.HasNews;
            page.rows.Refresh();
            if (page.Object.IsOn)
                count.Show("codex.count", page.Count.Found, page.Count.All);
        }
    }
}
