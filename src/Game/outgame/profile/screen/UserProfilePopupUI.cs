/*
 * Shows the player's own profile card and opens the popups and pages that belong to it. Opening it
 * draws the last known profile at once, or blanks the identity and lets the faces fetch one.
 * Either way the profile goes through ApplyProfile, which also runs on OnProfileChanged while the
 * popup is enabled. Combat power and the adventure team don't come from the profile: they are
 * drawn on enabling and again on their own events.
 */
using Engine;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>The player's own card: how others see him, and how far he has come.</summary>
public sealed class UserProfilePopupUI : PopupUI
{
    public required HangingPortrait portrait;
    public required Text displayNameText,
        uidText,
        combatPowerText,
        adventureTeamNameText;
    public required Image adventureTeamBannerImage;

    /// <summary>The id itself can be tapped, too.</summary>
    public required Button uid,
        uidCopyButton;
    public required Button editDisplayNameButton,
        editAvatarButton,
        noticeButton,
        termsLinkButton,
        privacyLinkButton;
    public required TermsPage termsPage;

    /// <summary>Has all that the player reads about himself. Until that is known, the faces say why it isn't.</summary>
    public required Box card;
    public required Faces faces;

    /// <summary>
    /// Null from ClearIdentity until the next ApplyProfile; a tap on the id does nothing in that
    /// time.
    /// </summary>
    ProfileMineDto? _currentProfile;

    /// <summary>For others to read.</summary>
    public Box loadingIndicator => faces.waiting;

    /// <inheritdoc cref="loadingIndicator"/>
    public Text errorText => faces.why;

    static UserProfileService Profiles => UserProfileService.Instance;

    /// <summary>Closes the terms first, if he reads them here.</summary>
    public override void GoBack()
    {
        // Presses the page's own button, so that going back takes the same path as a tap on it.
        if (termsPage.IsActive)
            termsPage.closeButton.Press();
        else
            base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        uid.Clicked += CopyUid;
        uidCopyButton.Clicked += CopyUid;
        editDisplayNameButton.Clicked += static () => Popups.Open<NameEditSubPopup>();
        editAvatarButton.Clicked += static () => Popups.Open<ProfileCustomSubPopup>();
        noticeButton.Clicked += static () => PopupCanvasManager.Instance.OpenNoticePopup();
        termsLinkButton.Clicked += () => termsPage.Open(ServerPages.Terms);
        privacyLinkButton.Clicked += () => termsPage.Open(ServerPages.Privacy);
    }

    protected override void OnOpen()
    {
        if (Profiles.LastKnown is { } known)
            ApplyProfile(known);
        else
        {
            ClearIdentity();
            faces.Ask(card, static ct => Profiles.GetMineAsync(forceRefresh: false, ct), ApplyProfile);
        }
        // The player may have won points on another device.
        AchievementManager.Instance.ForceFlushProgressAsync().Watch("reading the rank");
    }

    protected override void Enabled()
    {
        base.Enabled();
        Profiles.OnProfileChanged += ApplyProfile;
        EventManager.Instance.OnStatsRecalculated += ShowCombatPower;
        AchievementManager.Instance.OnProgressChanged += ShowAdventureTeam;
        // Events raised while the popup was disabled were missed, so both values are read afresh
        // here.
        ShowCombatPower();
        ShowAdventureTeam();
    }

    protected override void Disabled()
    {
        Profiles.OnProfileChanged -= ApplyProfile;
        EventManager.Instance.OnStatsRecalculated -= ShowCombatPower;
        AchievementManager.Instance.OnProgressChanged -= ShowAdventureTeam;
        base.Disabled();
    }

    void ApplyProfile(ProfileMineDto profile)
    {
        _currentProfile = profile;
        // The profile may come by the event instead of the faces' own request, so they must be
        // taken away here as well.
        faces.Show(ListFace.None);
        DisplayNameFontApplicator.SetDisplayNameText(displayNameText, profile.displayName);
        // Only the label gets the short form; CopyUid passes on the whole id.
        if (profile.uid.Length > 0)
            uidText.Show("profile_uid", PlayerId.Short(profile.uid));
        else
            uidText.Value = "";
        portrait.Show(profile.avatarId, profile.frameId);
    }

    void ClearIdentity()
    {
        _currentProfile = null;
        // Set directly, since SetDisplayNameText would call a player whose name isn't known yet an
        // adventurer.
        displayNameText.Value = "";
        uidText.Value = "";
        // The portrait remembers this empty pair as shown, so the real ids count as a change and
        // it drops down when they arrive.
        portrait.Show("", "");
    }

    void ShowCombatPower()
    {
        // If no active power can be had, the last one recorded in the local save is shown.
        int power = CombatPowerSnapshots.TryRoundActiveCombatPower(out int now)
            ? now
            : SaveLoadDataManager.Instance.Local.lastRecordedCombatPower;
        combatPowerText.Value = "<sprite=icons/swords> " + CombatPowerDisplayFormat.Format(power);
    }

    void ShowAdventureTeam()
    {
        // Title and banner are both taken from this one rank, so they can't disagree.
        int rank = AchievementNameplateRules.GetRankNumberFromScore(
            SaveLoadDataManager.Instance.Server.achievementScore
        );
        adventureTeamNameText.Show(AchievementNameplateTitles.GetEntryKeyForRank(rank));
        adventureTeamBannerImage.picture = AchievementNameplateTitles.BannerOf(rank);
    }

    void CopyUid()
    {
        if (_currentProfile is { uid.Length: > 0 } profile)
            PlayerId.Copy(profile.uid);
    }
}
