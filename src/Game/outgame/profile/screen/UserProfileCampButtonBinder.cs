using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>The player's name and face in the camp. A tap on them opens his profile.</summary>
public sealed class UserProfileCampButtonBinder : Component
{
    /// <summary>After an arrival in the camp, the connection is needed for other things first.</summary>
    const float RefreshAfterSeconds = 0.5f,
        AgainAfterSeconds = 20;

    public required Button rootClickButton;
    public required Text summaryDisplayNameText;
    public required UserProfileImageView summaryProfileImageView;

    protected override void Created() =>
        rootClickButton.Clicked += static () =>
        {
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            PopupCanvasManager.Instance.OpenUserProfilePopup();
        };

    protected override void Enabled()
    {
        UserProfileService.Instance.OnProfileChanged += ApplyProfileSummary;
        if (UserProfileService.Instance.LastKnown is { } known)
            ApplyProfileSummary(known);
        Run(Co_Refresh());
    }

    protected override void Disabled() => UserProfileService.Instance.OnProfileChanged -= ApplyProfileSummary;

    /// <summary>
    /// Asks until the server has answered. Otherwise the player would have no name until the next start.
    /// </summary>
    static IEnumerator Co_Refresh()
    {
        yield return Wait.Seconds(RefreshAfterSeconds);
        while (!UserProfileService.Instance.HasFetched)
        {
            yield return UserProfileService.Instance.TryGetMineAsync();
            yield return Wait.Seconds(AgainAfterSeconds);
        }
    }

    void ApplyProfileSummary(ProfileMineDto profile)
    {
        DisplayNameFontApplicator.SetDisplayNameText(summaryDisplayNameText, profile.displayName);
        summaryProfileImageView.Setup(profile.avatarId, profile.frameId);
    }
}
