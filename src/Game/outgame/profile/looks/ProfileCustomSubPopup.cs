using Engine;
using OutGame.Backend;

/// <summary>
/// Where the player chooses his head and its frame. Each choice is kept at once, and what the server answers is shown.
/// </summary>
public sealed class ProfileCustomSubPopup : PopupUI
{
    const string Failed = "profile_avatar_update_failed";

    public required HangingPortrait previewView;
    public required Tabs tabs;
    public required Rows slots;

    /// <summary>Says how a frame is won, or what went wrong.</summary>
    public required Box subscriptionBox;
    public required Text subscriptionText;
    public required Button confirmButton;

    List<ProfileOption> _heads = [],
        _frames = [];
    ProfileOption.Category _currentCategory;
    string _selectedAvatarId = "",
        _selectedFrameId = "",
        _initialAvatarId = "",
        _initialFrameId = "";
    bool _isSubmitting,
        _mustClose;

    bool HasPendingChanges => (_selectedAvatarId, _selectedFrameId) != (_initialAvatarId, _initialFrameId);

    /// <summary>While a choice is being kept, the popup closes only after the answer.</summary>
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

    void Take(ProfileMineDto profile)
    {
        _selectedAvatarId = _initialAvatarId = profile.avatarId;
        _selectedFrameId = _initialFrameId = profile.frameId;
    }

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
        string selected = areFrames ? _selectedFrameId : _selectedAvatarId;
        string inUse = areFrames ? _initialFrameId : _initialAvatarId;
        slots.Show(options, (ProfileLookSlot slot, ProfileOption option) =>
            slot.Apply(option, option.Id == selected, option.Id == inUse, OnOptionSelected)
        );
        previewView.Show(_selectedAvatarId, _selectedFrameId);
    }

    void OnOptionSelected(ProfileOption option)
    {
        if (_isSubmitting)
            return;
        bool tells =
            option is { Kind: ProfileOption.Category.Frame, AcquisitionText.Length: > 0 }
            && (!option.IsUnlocked || ProfileFrameRegistry.IsBorderBlockadeRankingFrame(option.Id));
        subscriptionBox.Object.IsOn = tells;
        if (tells)
            subscriptionText.Value = option.AcquisitionText;
        if (!option.IsUnlocked)
            return;
        if (option.Kind == ProfileOption.Category.Frame)
            _selectedFrameId = option.Id;
        else
            _selectedAvatarId = option.Id;
        Refresh();
        if (HasPendingChanges)
            SaveSelectionAsync().Watch("keeping a look");
    }

    async Task SaveSelectionAsync()
    {
        _isSubmitting = true;
        (string, string) wanted = (_selectedAvatarId, _selectedFrameId);
        ServerAnswer<ProfileUpdateAvatarResponse> answer = await BackendClient.Ask(
            UserProfileService.Instance.UpdateAvatarAsync(
                _selectedAvatarId == _initialAvatarId ? null : _selectedAvatarId,
                _selectedFrameId == _initialFrameId ? null : _selectedFrameId,
                CancellationToken.None
            )
        );
        // Without an answer it may have been kept all the same.
        ProfileMineDto? now = answer.IsUnanswered
            ? await UserProfileService.Instance.TryGetMineAsync(forceRefresh: true)
            : answer.Granted?.profile;
        if (now is not null)
            Take(now);
        bool isKept = answer.IsUnanswered ? wanted == (_initialAvatarId, _initialFrameId) : now is not null;
        _isSubmitting = false;
        if (!isKept)
        {
            _selectedAvatarId = _initialAvatarId;
            _selectedFrameId = _initialFrameId;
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
            PopupCanvasManager.Instance.ShowSystemMessageType2(Failed, SystemMessages.UsualSeconds);
    }
}
