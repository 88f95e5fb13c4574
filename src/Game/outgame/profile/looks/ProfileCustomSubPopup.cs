using Engine;
using OutGame.Backend;

/// <summary>
/// The popup in which the player chooses a head and a frame. Each choice is sent to the server at once, and the popup
/// then shows what the server has kept.
/// </summary>
public sealed class ProfileCustomSubPopup : PopupUI
{
    const string Failed = "profile_avatar_update_failed";

    public required HangingPortrait previewView;
    public required Tabs tabs;
    public required Rows slots;

    /// <summary>Tells how a frame is won, or what went wrong.</summary>
    public required Box subscriptionBox;
    public required Text subscriptionText;
    public required Button confirmButton;

    List<ProfileOption> _heads = [],
        _frames = [];
    ProfileOption.Category _currentCategory;

    /// <summary>What the player has chosen last, and what the server has kept.</summary>
    Choice _selected = new("", ""),
        _kept = new("", "");
    bool _isSubmitting,
        _mustClose;

    /// <summary>While a choice is being sent, the popup stays open until the answer.</summary>
    public override void Close()
    {
        if (_isSubmitting)
            _mustClose = true;
        else
            base.Close();
    }

    protected override void Created()
    {
        base.Created();
        tabs.Chosen += tab => SetCategory((ProfileOption.Category)tab);
        confirmButton.Authored += Close;
    }

    protected override void Enabled()
    {
        base.Enabled();
        UserProfileService.Instance.OnProfileChanged += OnProfileChanged;
    }

    protected override void Disabled()
    {
        UserProfileService.Instance.OnProfileChanged -= OnProfileChanged;
        base.Disabled();
    }

    protected override void OnOpen()
    {
        _mustClose = false;
        if (!_isSubmitting && UserProfileService.Instance.LastKnown is { } profile)
            Take(profile);
        _heads = ProfileOption.Heads();
        _frames = ProfileOption.Frames();
        tabs.Choose((int)ProfileOption.Category.Character);
        SetCategory(ProfileOption.Category.Character);
    }

    void Take(ProfileMineDto profile) => _selected = _kept = new(profile.avatarId, profile.frameId);

    /// <summary>A new profile may also bring a frame that the player has won.</summary>
    void OnProfileChanged(ProfileMineDto profile)
    {
        if (_isSubmitting)
            return;
        Take(profile);
        _frames = ProfileOption.Frames();
        Refresh();
    }

    void SetCategory(ProfileOption.Category category)
    {
        _currentCategory = category;
        subscriptionBox.Object.IsOn = false;
        Refresh();
        slots.GoTo(0);
    }

    void Refresh()
    {
        bool areFrames = _currentCategory == ProfileOption.Category.Frame;
        List<ProfileOption> options = areFrames ? _frames : _heads;
        string selected = areFrames ? _selected.Frame : _selected.Avatar;
        string inUse = areFrames ? _kept.Frame : _kept.Avatar;
        slots.Show(options, (ProfileLookSlot slot, ProfileOption option) =>
            slot.Apply(option, option.Id == selected, option.Id == inUse, OnOptionSelected)
        );
        previewView.Show(_selected.Avatar, _selected.Frame);
    }

    void OnOptionSelected(ProfileOption option)
    {
        if (_isSubmitting)
            return;
        bool hasHint =
            option.AcquisitionText.Length > 0
            && (!option.IsUnlocked || ProfileFrameRegistry.IsBorderBlockadeRankingFrame(option.Id));
        subscriptionBox.Object.IsOn = hasHint;
        if (hasHint)
            subscriptionText.Value = option.AcquisitionText;
        if (!option.IsUnlocked)
            return;
        if (option.Kind == ProfileOption.Category.Frame)
            _selected = _selected with { Frame = option.Id };
        else
            _selected = _selected with { Avatar = option.Id };
        Refresh();
        if (_selected != _kept)
            SaveSelectionAsync().Watch("keeping a look");
    }

    async Task SaveSelectionAsync()
    {
        _isSubmitting = true;
        Choice wanted = _selected;
        ServerAnswer<ProfileUpdateAvatarResponse> answer = await BackendClient.Ask(
            UserProfileService.Instance.UpdateAvatarAsync(
                wanted.Avatar == _kept.Avatar ? null : wanted.Avatar,
                wanted.Frame == _kept.Frame ? null : wanted.Frame,
                CancellationToken.None
            )
        );
        // The server may have kept the choice although its answer was lost, so it is asked.
        ProfileMineDto? now = answer.IsUnanswered
            ? await UserProfileService.Instance.TryGetMineAsync(forceRefresh: true)
            : answer.Granted?.profile;
        if (now is not null)
            Take(now);
        bool isKept = answer.IsUnanswered ? wanted == _kept : now is not null;
        _isSubmitting = false;
        if (!isKept)
        {
            _selected = _kept;
            subscriptionBox.Object.IsOn = true;
            subscriptionText.Show(Failed);
        }
        if (!IsAlive || !IsOpen)
            return;
        Refresh();
        if (!_mustClose)
            return;
        base.Close();
        // The hint has gone with the popup.
        if (!isKept)
            SystemMessages.Refuse(Failed);
    }

    readonly record struct Choice(string Avatar, string Frame);
}
