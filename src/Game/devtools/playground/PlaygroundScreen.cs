using Audio.SFX;
using Engine;

/// <summary>Life, pause and a few settings over the playground.</summary>
public sealed class PlaygroundScreen : Component
{
    public required Box life, menu;
    public required Slider volume;
    public required Button pause, back, language, popups;

    InputAction? _escape;
    int _shownHp = -1;

    protected override void Created()
    {
        volume.Set(SoundManager.Instance?.GetMasterVolume() ?? 1, tell: false);
        volume.Changed += SetVolume;
        pause.Clicked += () => ShowMenu(true);
        back.Clicked += () => ShowMenu(false);
        popups.Clicked += () => Game.Scenes.Find<PlaygroundPopups>(alsoInactive: true)?.Open();
        language.Clicked += SwitchLanguage;
        _escape = Game.Of<Input>().Add("menu", Key.Escape, Key.ControllerStart);
    }

    protected override void Update()
    {
        // The same press closes a popup, which may already have begun.
        if (_escape is { WasPressed: true } && UIManager.Instance is not ({ CurrentOpenPopup: not null } or { IsTransitioning: true } or { IsCoveredByLostConnection: true })) ShowMenu(!menu.Object.IsOn);
        if (GameManager.Instance?.ActivePlayer is not { HealthSystem: { IsInitialized: true } health } || health.CurrentHp == _shownHp) return;
        _shownHp = health.CurrentHp;
        Set(life, (float)health.HealthRatio, $"{health.CurrentHp} / {health.MaxHp}");
    }

    /// <summary>The menu may be open when the room begins anew.</summary>
    protected override void Disabled() => Clock.Release(this);

    static void SwitchLanguage() => SaveLoadDataManager.TrySetSelectedLocaleByCode(Game.Of<Texts>().Language == "ko" ? "en-US" : "ko-KR");

    /// <summary>In steps, since each new volume is written to the disk.</summary>
    static void SetVolume(float part) => SoundManager.Instance?.SetMasterVolume(MathF.Round(part * 20) / 20);

    void ShowMenu(bool shown)
    {
        menu.Object.IsOn = shown;
        Sfx.PlayUI(shown ? SfxId.UI_PopupSmallOpen : SfxId.UI_PopupSmallClose);
        if (shown) Clock.Pause(this);
        else Clock.Release(this);
    }

    static void Set(Box gauge, float part, string number)
    {
        if (Filling(gauge) is { } filling) filling.filled = part;
        if (gauge.Object.Find("number")?.Get<Text>() is { } text) text.Value = number;
    }

    static Image? Filling(Box gauge) => gauge.Object.Find("filling")?.Get<Image>();
}
