using Engine;

/// <summary>One entry in the list of languages.</summary>
public sealed class SlotUI : Component
{
    const float FadeSeconds = 0.2f;

    public LanguageType language;
    public required Button button;
    public required Text title,
        hello;

    /// <summary>The frame around the chosen language.</summary>
    public required Box cursorImage;

    public event Action<SlotUI>? OnSlotClicked;

    public void SetCursor(bool isChosen)
    {
        if (isChosen == cursorImage.Object.IsOn)
            return;
        cursorImage.Object.IsOn = isChosen;
        if (!isChosen)
            return;
        Group group = cursorImage.Object.Need<Group>();
        group.alpha = 0;
        group.FadeTo(1, FadeSeconds);
    }

    protected override void Created()
    {
        button.Clicked += () => OnSlotClicked?.Invoke(this);
        // Written in the language itself, so that players find theirs even on a page that they can't read.
        GameLanguage own = Game.Of<Content>().Get<GameLanguage>(PreferredLanguage.CodeOf(language));
        (title.Value, hello.Value) = (own.title, own.hello);
    }
}
