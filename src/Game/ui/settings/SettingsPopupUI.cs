using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>
/// The settings: sound, frame rate, language, controls, notices and the account. During a run they also pause the game,
/// and let the player give up.
/// </summary>
public sealed class SettingsPopupUI : PopupUI
{
    public required SettingSlider music,
        sounds;
    public required Tabs frameRate;
    public required SettingToggleSlot vibrationToggle,
        noticeToggle;
    public required Button controlButton,
        languageButton,
        back;
    public required Text place;
    public required PlayerCard account;

    /// <summary>Seen only in a run.</summary>
    public required Button giveupButton;

    /// <summary>During a run the hero's numbers take the place of the gramophone.</summary>
    public required Box numbers,
        player;

    /// <summary>Leads to the board of the run, where each blessing tells what it does.</summary>
    public required Button blessings;

    (Action Leave, string Question)? _otherWay;

    static LocalData Local => SaveLoadDataManager.Instance.Local;
    static bool IsInRun => GameManager.Instance.CurrentState == GameManager.GameState.InRun;

    /// <summary>The text that asks whether the player is sure, and says what he would lose.</summary>
    static string Question => GameManager.Instance.Mode?.LeaveQuestion ?? "UI_ReturnCamp_Info";

    /// <summary>Lets the button that leads back do something else. Null restores what it usually does.</summary>
    /// <param name="question">The text that asks whether the player is sure.</param>
    public void SetReturnToCampOverride(Action? leave, string question = "UI_ReturnCamp_Info")
    {
        _otherWay = leave is null ? null : (leave, question);
        ShowWayBack();
    }

    protected override void Created()
    {
        base.Created();
        music.slider.Changed += step => SetMusic(step / music.slider.most);
        sounds.slider.Changed += step => SetSounds(step / sounds.slider.most);
        frameRate.Chosen += static mode => FrameSetter.Instance.SetFrameRateMode((FrameRateMode)mode);
        vibrationToggle.button.Clicked += SwitchVibration;
        noticeToggle.button.Clicked += () => SwitchNotices(!PushNotificationConsent.IsDeliveryEnabled);
        controlButton.Clicked += static () => Popups.Open<SettingsControlPopup>();
        languageButton.Clicked += static () => Popups.Open<SettingsLanguagePopup>();
        blessings.Clicked += static () =>
        {
            if (GameManager.Instance.ActivePlayer is { } hero)
                PopupCanvasManager.Instance.blessInventoryController.Open(hero);
        };
        giveupButton.Clicked += () =>
            Popups.Get<GiveUpPopup>().Open("", "UI_ReturnCamp_Name", "", _otherWay?.Question ?? Question, GiveUp, null);
    }

    protected override void Enabled()
    {
        base.Enabled();
        noticeToggle.Object.IsOn = Game.Of<IDesktop>().CanTell;
        PushNotificationConsent.FlushPendingIfAny();
        ShowValues();
        ShowWayBack();
        if (!PushNotificationConsent.IsDeliveryEnabled && !PushNotificationConsent.HasUserOptedOut)
            FindConsent().Watch("asking whether notices are wanted");
    }

    protected override void Shown() => DevTopicUnlockController.NotifySettingsOpened();

    protected override void Dismissed() => DevTopicUnlockController.NotifySettingsClosed();

    /// <summary>Hidden behind the board, or it would shine through.</summary>
    protected override void Update() =>
        contentRoot.Object.IsOn =
            PopupCanvasManager.Instance.FindPopup<BlessInventoryPopup>() is not { IsActive: true };

    void ShowValues()
    {
        FrameRateMode mode = FrameSetter.GetCurrentFrameRateMode();
        // A later version may have stored a mode that this one doesn't know. It counts as the usual one.
        frameRate.Choose((int)(Enum.IsDefined(mode) ? mode : FrameRateMode.Standard));
        // In single precision, as the volumes are stored: 0.35 is then nearer to step 4 than to step 3.
        music.Show(Local.bgmVolume * music.slider.most);
        sounds.Show(Local.sfxVolume * sounds.slider.most);
        vibrationToggle.SetState(Local.isVibrationOn);
        noticeToggle.SetState(PushNotificationConsent.IsDeliveryEnabled);
    }

    static void SetMusic(float volume)
    {
        Local.bgmVolume = volume;
        Local.isBgmOn = volume > 0;
        SoundManager sound = SoundManager.Instance;
        sound.SetBGMVolume(Local.bgmVolume);
        sound.SetBGMMute(!Local.isBgmOn);
        Save();
    }

    static void SetSounds(float volume)
    {
        Local.sfxVolume = volume;
        Local.isSfxOn = volume > 0;
        SoundManager sound = SoundManager.Instance;
        sound.SetSFXVolume(Local.sfxVolume);
        sound.SetUIVolume(Local.sfxVolume);
        sound.SetSFXMute(!Local.isSfxOn);
        sound.SetUIMute(!Local.isSfxOn);
        Save();
        if (volume > 0)
            Sfx.Play(SfxId.UI_Toggle);
    }

    void SwitchVibration()
    {
        Local.isVibrationOn = !Local.isVibrationOn;
        vibrationToggle.SetState(Local.isVibrationOn);
        Save();
        HapticManager.Play(HapticType.UIToggle);
        DevTopicUnlockController.NotifyVibrationChanged(Local.isVibrationOn);
    }

    void SwitchNotices(bool isOn)
    {
        PushNotificationConsent.ApplySettingsToggle(isOn);
        FCMManager.Instance.RequestPushDeliverySync();
        // What the server knows of the player's consent may come after the scene has ended.
        if (IsAlive)
            noticeToggle.SetState(isOn);
    }

    /// <summary>
    /// Switches notices on if the player has agreed to them on another device, and hasn't refused them on this one.
    /// </summary>
    async Task FindConsent()
    {
        ServerAnswer<OpsMyProfileResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetMyOpsProfileAsync(CancellationToken.None)
        );
        if (
            answer.Granted is { termsMarketingAccepted: true }
            && !PushNotificationConsent.IsDeliveryEnabled
            && !PushNotificationConsent.HasUserOptedOut
        )
            SwitchNotices(isOn: true);
    }

    static void Save() => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);

    void GiveUp()
    {
        Close();
        if (_otherWay is { } other)
            other.Leave();
        else
            GameManager.Instance.GiveUpFromSettingsToKarmaShop();
    }

    void ShowWayBack()
    {
        bool leadsOut = _otherWay is not null || IsInRun;
        numbers.Object.IsOn =
            FixedCanvasManager.InstanceOrNone is { panels.IsCampShown: false }
            && GameManager.Instance.ActivePlayer is not null;
        player.Object.IsOn = !numbers.Object.IsOn;
        blessings.Object.IsOn = numbers.Object.IsOn && BingoManager.Instance.HasBlessings;
        giveupButton.Object.IsOn = leadsOut;
        // If the button leads elsewhere, the hero isn't in the stage that would be named.
        place.Object.IsOn = leadsOut && _otherWay is null;
        account.Show(leadsOut);
        back.Object.NeedInChildren<Text>().Show(leadsOut ? "settings.go_on" : "settings.done");
    }
}
