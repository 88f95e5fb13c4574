/*
 * Decides which sections of the summon page can be seen, from the tutorial flags in the save and
 * the banners that ShopManager holds. RefreshSections does all of it and may be called again at
 * any time: it runs on enabling, when the banner configuration changes, and when ShopUI asks for
 * it. ShowBanners then fills copies of one template.
 */
using Engine;

/// <summary>The first page: a free box on the counter, and draws below it.</summary>
public sealed class SummonPage : Component
{
    public required ScrollView sections;
    public required Template banner;

    /// <summary>All that is there before the first lesson in the camp.</summary>
    public required Box[] tutorialVisible;
    public required Box heroSummons;

    /// <summary>
    /// Copies are kept and reused, never removed; the first ones carry the banners on show, the
    /// rest are switched off.
    /// </summary>
    readonly List<BannerOffer> _banners = [];
    ShopManager? _shop;

    /// <summary>After the lesson about them, or in the middle of it.</summary>
    public static bool IsHeroSummonShopUnlocked() => SaveLoadDataManager.InstanceOrNone is not { IsHeroPickUpTutorialDone: false } || TutorialManager.InstanceOrNone is { IsTutorialActive: true };

    public void RefreshSections()
    {
        // A missing save manager counts as taught, since only an explicit false hides anything.
        bool isTaught = SaveLoadDataManager.InstanceOrNone is not { IsCampWakeUpTutorialDone: false };
        foreach (SceneObject section in sections.content.Object.Children) section.IsOn = isTaught || tutorialVisible.Any(box => box.Object == section);
        // Must follow the loop, which switches every child of the content, banner copies among
        // them, and would undo these finer choices.
        heroSummons.Object.IsOn = IsHeroSummonShopUnlocked();
        ShowBanners(isTaught && SaveLoadDataManager.InstanceOrNone is not { IsHeroPickUpTutorialDone: false });
    }

    protected override void Enabled()
    {
        if ((_shop = ShopManager.InstanceOrNone) is { } shop) shop.OnDimensionSummonConfigChanged += RefreshSections;
        RefreshSections();
    }

    protected override void Disabled()
    {
        if (_shop is { } shop) shop.OnDimensionSummonConfigChanged -= RefreshSections;
    }

    void ShowBanners(bool areOpen)
    {
        int shown = 0;
        foreach (DimensionBannerData offered in areOpen ? _shop?.DimensionBanners ?? [] : [])
        {
            if (!offered.Enabled || offered.IsExpired()) continue;
            // A copy is made only when the existing ones are used up: with two copies, a third
            // valid banner makes one more.
            if (shown == _banners.Count) _banners.Add(banner.Copy(sections.content.Object).Get<BannerOffer>() ?? throw new InvalidOperationException($"{banner} has no BannerOffer."));
            _banners[shown].Object.IsOn = true;
            _banners[shown++].Show(offered);
        }
        for (int i = shown; i < _banners.Count; i++) _banners[i].Object.IsOn = false;
    }
}
