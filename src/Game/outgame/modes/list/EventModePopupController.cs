using System.Numerics;
using Engine;

/// <summary>
/// The two pages of the list of special modes. When a page is shown, its windows rise into their places one by one.
/// </summary>
public sealed class EventModePopupController : Component
{
    const int DailyTab = 0,
        ChallengeTab = 1;

    /// <summary>A window is fully visible after this part of its rise.</summary>
    const float FadePart = 0.75f;

    public required Tabs tabs;

    /// <summary>The page of the daily modes, and the page of those that last for a season.</summary>
    public required Box dailyContent,
        challengeContent;

    public float slotRevealDuration = 0.24f;
    public float slotRevealInterval = 0.055f;
    public float slotRevealOffsetY = 36;

    readonly List<EventModeBannerUI> _banners = [];
    readonly List<ChallengeChapterBannerUI> _challengeChapterBanners = [];

    /// <summary>The windows that have begun to rise since a page was last shown.</summary>
    readonly List<Box> _rising = [];

    Box Page => challengeContent.Object.IsOn ? challengeContent : dailyContent;

    /// <summary>Fills all windows. Also called when something has changed while the list is open.</summary>
    public void OnPopupOpened()
    {
        Collect();
        foreach (EventModeBannerUI banner in _banners)
        {
            banner.Object.IsOn = banner.IsEnabled;
            if (banner.IsEnabled)
                banner.Setup();
        }
        foreach (ChallengeChapterBannerUI banner in _challengeChapterBanners)
        {
            banner.Object.IsOn = banner.IsConfigured;
            if (banner.IsConfigured)
                banner.Setup();
        }
    }

    public void OnPopupClosed() => StopSlotReveal();

    /// <summary>False for a mode that the list doesn't have.</summary>
    public bool IsModeUnlocked(GameModeType mode)
    {
        Collect();
        return _banners.Find(banner => banner.Mode == mode && banner.IsEnabled)?.IsCurrentlyUnlocked() == true;
    }

    public void ShowChallengeTab() => tabs.Choose(ChallengeTab);

    public void PlaySlotReveal()
    {
        StopSlotReveal();
        if (!IsActive)
            return;
        foreach (SceneObject window in Page.Object.Children)
        {
            if (!window.IsOn || window.Get<Box>() is not { ignoresLayout: false } box)
                continue;
            Group group = window.Get<Group>() ?? window.Add(new Group());
            float begin = slotRevealInterval * _rising.Count;
            _rising.Add(box);
            box.Shift = new(0, -slotRevealOffsetY);
            group.alpha = 0;
            group.letsThrough = true;
            Game.Tweens.ValueTo(box, () => box.Shift.Y, y => box.Shift = new(0, y), 0, slotRevealDuration)
                .With(Ease.OutCubic)
                .After(begin)
                .InRealTime()
                .OnCompleted(() => group.letsThrough = false);
            Game.Tweens.ValueTo(box, () => group.alpha, alpha => group.alpha = alpha, 1, slotRevealDuration * FadePart)
                .After(begin)
                .InRealTime();
        }
    }

    protected override void Created() => tabs.Chosen += ShowTab;

    protected override void Disabled() => StopSlotReveal();

    /// <summary>Puts all windows in their places at once.</summary>
    void StopSlotReveal()
    {
        foreach (Box window in _rising)
        {
            Game.Tweens.Kill(window);
            window.Shift = Vector2.Zero;
            Group group = window.Object.Need<Group>();
            group.alpha = 1;
            group.letsThrough = false;
        }
        _rising.Clear();
    }

    void ShowTab(int tab)
    {
        dailyContent.Object.IsOn = tab == DailyTab;
        challengeContent.Object.IsOn = tab == ChallengeTab;
        PlaySlotReveal();
    }

    void Collect()
    {
        if (_banners.Count > 0)
            return;
        Object.GetAllInChildren(_banners, alsoInactive: true);
        Object.GetAllInChildren(_challengeChapterBanners, alsoInactive: true);
    }
}
