/*
 * Keeps the camp's name and face in step with UserProfileService while enabled, and opens the
 * profile popup on a click.
 */
using Audio.SFX;
using Engine;

/// <summary>The player's name and face in the camp. They open his profile.</summary>
public sealed class UserProfileCampButtonBinder : Component
{
    /// <summary>Whoever has just arrived needs the line for other things first.</summary>
    const float RefreshAfterSeconds = 0.5f;

    public required Button rootClickButton;
    public required Text summaryDisplayNameText;
    public required UserProfileImageView summaryProfileImageView;

    protected override void Created() => rootClickButton.Clicked += static () =>
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupCanvasManager.Instance?.OpenUserProfilePopup();
    };

    protected override void Enabled()
    {
        UserProfileService.Instance.OnProfileChanged += ApplyProfileSummary;
        // The event tells of later changes only, so a profile that is already known must be
        // applied here.
        if (UserProfileService.Instance.Current is { } known) ApplyProfileSummary(known);
        // The result isn't used, because a newly accepted profile arrives through
        // OnProfileChanged. Without a forced refresh, a known profile may be returned without
        // asking the server.
        After(RefreshAfterSeconds, static () => UserProfileService.Instance.TryGetMineAsync().Watch("reading the profile"));
    }

    /// <summary>
    /// Pairs with Enabled; otherwise each new enabling would add another subscription.
    /// </summary>
    protected override void Disabled() => UserProfileService.Instance.OnProfileChanged -= ApplyProfileSummary;

    void ApplyProfileSummary(ProfileMineDto profile)
    {
        DisplayNameFontApplicator.SetDisplayNameText(summaryDisplayNameText, profile.displayName);
        summaryProfileImageView.Setup(profile.avatarId, profile.frameId);
    }
}
