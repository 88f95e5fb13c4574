using Engine;

/// <summary>Life, pause and a few settings over the playground.</summary>
public sealed class PlaygroundScreen : Component
{
    public required Box life, menu, volume;
    public required Button pause, back, language, popups;

    float _health = 234;

    protected override void Created()
    {
        Set(life, _health / 300, $"{_health:0} / 300");
        Set(volume, 0.7f, "70");
        volume.Object.Add(new Slider { value = 0.7f, fill = Filling(volume) }).Changed += part => Set(volume, part, $"{part * 100:0}");
        pause.Clicked += () => ShowMenu(true);
        back.Clicked += () => ShowMenu(false);
        popups.Clicked += () => Game.Scenes.Find<PlaygroundPopups>(alsoInactive: true)?.Open();
        language.Clicked += SwitchLanguage;
    }

    static void SwitchLanguage()
    {
        Texts texts = Game.Of<Texts>();
        texts.Language = texts.Language == "ko" ? "en" : "ko";
    }

    void ShowMenu(bool shown)
    {
        menu.Object.IsOn = shown;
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
