using Engine;

/// <summary>Holds the game, and how it sounds and speaks.</summary>
public sealed class SettingsPopupUI : PopupUI
{
    public required Slider volume;
    public required Button language, back;

    /// <summary>Only in a run.</summary>
    public required Button giveupButton;

    (Action Leave, string Question)? _otherWay;

    /// <summary>Somewhere else the way back leads elsewhere. Null puts the usual one back.</summary>
    /// <param name="question">The text that asks whether the player is sure.</param>
    public void SetReturnToCampOverride(Action? leave, string question = "UI_ReturnCamp_Info")
    {
        _otherWay = leave is null ? null : (leave, question);
        ShowWayBack();
    }

    protected override void Created()
    {
        base.Created();
        volume.Set(SoundManager.Instance?.GetMasterVolume() ?? 1, tell: false);
        // In steps, since each new volume is written to the disk.
        volume.Changed += part => SoundManager.Instance?.SetMasterVolume(MathF.Round(part * 20) / 20);
        language.Clicked += () => SaveLoadDataManager.TrySetSelectedLocaleByCode(Game.Of<Texts>().Language == "ko" ? "en-US" : "ko-KR");
        back.Clicked += Close;
        giveupButton.Clicked += () => Popups.Get<GiveUpPopup>().Open("", "UI_ReturnCamp_Name", "", _otherWay?.Question ?? "UI_ReturnCamp_Info", GiveUp, null);
    }

    protected override void Enabled()
    {
        base.Enabled();
        ShowWayBack();
        DevTopicUnlockController.NotifySettingsOpened();
    }

    protected override void Disabled()
    {
        base.Disabled();
        DevTopicUnlockController.NotifySettingsClosed();
    }

    void GiveUp()
    {
        Close();
        if (_otherWay is { } other) other.Leave();
        else GameManager.Instance?.GiveUpFromSettingsToKarmaShop();
    }

    void ShowWayBack() => giveupButton.Object.IsOn = _otherWay is not null || GameManager.Instance?.CurrentState == GameManager.GameState.InRun;
}
