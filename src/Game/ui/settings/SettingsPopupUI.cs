using Engine;

/// <summary>Holds the game, and how it sounds and speaks.</summary>
public sealed class SettingsPopupUI : PopupUI
{
    public required Slider volume;
    public required Button language, back;

    /// <summary>Only in a run.</summary>
    public required Button giveupButton;

    protected override void Created()
    {
        base.Created();
        volume.Set(SoundManager.Instance?.GetMasterVolume() ?? 1, tell: false);
        // In steps, since each new volume is written to the disk.
        volume.Changed += part => SoundManager.Instance?.SetMasterVolume(MathF.Round(part * 20) / 20);
        language.Clicked += () => SaveLoadDataManager.TrySetSelectedLocaleByCode(Game.Of<Texts>().Language == "ko" ? "en-US" : "ko-KR");
        back.Clicked += Close;
        giveupButton.Clicked += () => Popups.Get<GiveUpPopup>().Open("", "UI_ReturnCamp_Name", "", "UI_ReturnCamp_Info", GiveUp, null);
    }

    protected override void Enabled()
    {
        base.Enabled();
        giveupButton.Object.IsOn = GameManager.Instance?.CurrentState == GameManager.GameState.InRun;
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
        GameManager.Instance?.GiveUpFromSettingsToKarmaShop();
    }
}
