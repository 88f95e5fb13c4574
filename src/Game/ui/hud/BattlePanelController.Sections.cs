using Engine;

/// <summary>
/// The sections of the panel, which fade on their own. In the hidden mine five of them stay hidden, and karma also in
/// other modes, whatever callers ask for.
/// </summary>
public partial class BattlePanelController
{
    public required Group statusGroup,
        currencyGroup,
        miscGroup,
        karmaGroup,
        hpGroup,
        menuGroup,
        blessInventoryGroup;

    bool _hiddenMineSectionsHidden;

    Group[] All =>
        field ??= [statusGroup, currencyGroup, miscGroup, karmaGroup, hpGroup, menuGroup, blessInventoryGroup];
    Group[] FadedTogether => field ??= [statusGroup, currencyGroup, miscGroup, karmaGroup, hpGroup];
    Group[] AbsentInMine => field ??= [statusGroup, currencyGroup, karmaGroup, hpGroup, blessInventoryGroup];

    public void FadeSection(Group group, float targetAlpha, float duration) =>
        group.FadeTo(GetEffectiveAlpha(group, targetAlpha), duration);

    /// <summary>Menu and blessings stay as they are.</summary>
    public void FadeAllSectionsTo(float targetAlpha, float duration)
    {
        foreach (Group group in FadedTogether)
            FadeSection(group, targetAlpha, duration);
    }

    public void SetAllSectionsAlpha(float alpha)
    {
        foreach (Group group in All)
            Set(group, alpha);
    }

    public void RestoreAllAlpha() => SetAllSectionsAlpha(1);

    /// <summary>Ends all fades where they are.</summary>
    public void RestoreHudAlpha()
    {
        foreach (Group group in All)
            group.StopFade();
    }

    public void FadeCurrencyTo(float alpha, float duration) => FadeSection(currencyGroup, alpha, duration);

    public void FadeKarmaTo(float alpha, float duration) => FadeSection(karmaGroup, alpha, duration);

    public void FadeMenuGroupTo(float alpha, float duration) => FadeSection(menuGroup, alpha, duration);

    public void FadeBlessInventoryGroupTo(float alpha, float duration) =>
        FadeSection(blessInventoryGroup, alpha, duration);

    public void FadeStatusAndHpTo(float alpha, float duration)
    {
        FadeSection(statusGroup, alpha, duration);
        FadeSection(hpGroup, alpha, duration);
    }

    /// <summary>Shows the group, whatever is asked for: it is never hidden.</summary>
    public void FadeRightGroupTo(float alpha, float duration) => Set(miscGroup, 1);

    public void SetKarmaAlpha(float alpha) => Set(karmaGroup, alpha);

    public void SetBlessInventoryAlpha(float alpha) => Set(blessInventoryGroup, alpha);

    public void SetMenuGroupAlpha(float alpha) => Set(menuGroup, alpha);

    public void SetStatusAndHpAlpha(float alpha)
    {
        Set(statusGroup, alpha);
        Set(hpGroup, alpha);
    }

    public void SetHiddenMineSectionsHidden(bool hidden)
    {
        if (!hidden && !_hiddenMineSectionsHidden)
            return;
        _hiddenMineSectionsHidden = hidden;
        // In the mine GetEffectiveAlpha turns this into 0.
        foreach (Group group in AbsentInMine)
            Set(group, 1);
    }

    void Set(Group group, float alpha) => FadeSection(group, alpha, duration: 0);

    float GetEffectiveAlpha(Group group, float requested) =>
        _hiddenMineSectionsHidden && AbsentInMine.Contains(group)
        || group == karmaGroup && GameManager.Instance.Mode is { ShowsKarma: false }
            ? 0
            : requested;
}
