using Engine;

/// <summary>Holds the game, and how it sounds and speaks.</summary>
public sealed class SettingsPopupUI : PopupUI
{
    public required Slider volume;
    public required Button language, back;

    protected override void Created()
    {
        base.Created();
        volume.Set(SoundManager.Instance?.GetMasterVolume() ?? 1, tell: false);
        // In steps, since each new volume is written to the disk.
        volume.Changed += part => SoundManager.Instance?.SetMasterVolume(MathF.Round(part * 20) / 20);
        language.Clicked += () => SaveLoadDataManager.TrySetSelectedLocaleByCode(Game.Of<Texts>().Language == "ko" ? "en-US" : "ko-KR");
        back.Clicked += Close;
    }
}
