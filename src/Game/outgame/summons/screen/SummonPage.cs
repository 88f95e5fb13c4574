using System.Collections;
using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>The first page: a free box on the counter, and draws below it.</summary>
public sealed class SummonPage : Component
{
    public required ScrollView sections;

    /// <summary>Sections that are added one after the other once the page is seen, so that it opens at once.</summary>
    public required Template[] below;
    public required Template banner;

    /// <summary>How many sections are seen before the first lesson in the camp.</summary>
    public int tutorialVisible;

    readonly List<BannerOffer> _banners = [];
    int _added;
    bool _isWhole;

    /// <summary>Where the pieces of the week lie while none can be chosen. Null before they are there.</summary>
    int? _usualPlace;

    public void RefreshSections()
    {
        bool isTaught = SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone;
        for (int i = 0; i < _added; i++)
        {
            SceneObject section = sections.content.Object.Children[i];
            section.IsOn = section.GetInChildren<HeroOffer>(alsoInactive: true) is not null
                ? HeroOffer.IsUnlocked
                : isTaught || i < tutorialVisible;
        }
        if (_isWhole)
            ShowBanners(isTaught && SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone);
    }

    /// <summary>Scrolls up, where a piece lies first that the player may choose.</summary>
    public void BeginAtTop()
    {
        if (sections.content.Object.GetInChildren<WeeklyPieceOffer>(alsoInactive: true) is { Object: var weekly })
        {
            _usualPlace ??= weekly.Place;
            weekly.Place = WeeklyChoice.IsEarned ? 0 : _usualPlace.Value;
        }
        sections.MoveTo(Vector2.Zero);
    }

    protected override void Enabled()
    {
        ShopManager.Instance.Boards.Changed += RefreshSections;
        RefreshSections();
        if (!_isWhole)
            Run(Co_AddRest());
    }

    protected override void Disabled() => ShopManager.Instance.Boards.Changed -= RefreshSections;

    IEnumerator Co_AddRest()
    {
        while (_added < below.Length)
        {
            yield return Wait.Shown;
            SceneObject section = below[_added++].Copy(sections.content.Object);
            RefreshSections();
            sections.content.Object.Need<ShopSectionReveal>().Raise(section);
        }
        if (sections.content.Shift == Vector2.Zero)
            BeginAtTop();
        yield return Wait.Shown;
        _isWhole = true;
        RefreshSections();
    }

    void ShowBanners(bool areOpen)
    {
        int shown = 0;
        foreach (DimensionBannerData offered in areOpen ? ShopManager.Instance.Boards.All : [])
        {
            if (!offered.IsOpen)
                continue;
            if (shown == _banners.Count)
                _banners.Add(banner.Copy(sections.content.Object).Need<BannerOffer>());
            _banners[shown].Object.IsOn = true;
            _banners[shown++].Show(offered);
        }
        for (int i = shown; i < _banners.Count; i++)
            _banners[i].Object.IsOn = false;
    }
}
