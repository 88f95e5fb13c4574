using System.Numerics;
using Engine;

/// <summary>
/// Introduces something that has just opened in the camp. It isn't one of the popups that <see cref="UIManager"/>
/// stacks: the game goes on, and only its button or Escape closes it.
/// </summary>
public sealed class NewContentPopup : Component
{
    const float PopDelaySeconds = 0.06f,
        PopSeconds = 0.3f,
        FadeSeconds = 0.12f;

    public required NewFeature membership,
        pass,
        quest,
        astra,
        specialDungeon,
        secretMine,
        stone,
        challengeMode,
        chapter2,
        challengeMode2,
        exchange,
        rankings,
        raid,
        stardust;
    public required Button okButton;

    /// <summary>These two replace the button above where a press leads to what is introduced.</summary>
    public required Button goButton,
        laterButton;

    InputAction _back = null!; // Made when it is created.
    NewFeature? _shown;
    ShownSince _since = null!; // Made when it is switched on.

    /// <summary>The button that only closes.</summary>
    public Button CloseButton => _shown?.chapterId is null ? okButton : laterButton;

    /// <summary>False when there is nothing to be introduced yet.</summary>
    public bool Open(NewFeature feature)
    {
        if (!feature.isReady)
            return false;
        Put(_shown);
        Object.IsOn = true;
        _shown = feature;
        feature.Object.IsOn = true;
        goButton.Object.IsOn = laterButton.Object.IsOn = feature.chapterId is not null;
        okButton.Object.IsOn = feature.chapterId is null;
        feature.icon.Object.LocalScale = Vector2.Zero;
        feature.icon.Object.ScaleTo(1, PopSeconds).With(Ease.OutBack).After(PopDelaySeconds).InRealTime();
        return true;
    }

    public void Close() => Object.IsOn = false;

    protected override void Created()
    {
        Object.UsesRealTime = true;
        chapter2.title.Show("new_content.chapter", 2);
        okButton.Authored += Close;
        laterButton.Authored += Close;
        goButton.Clicked += Go;
        _back = Game.Of<Input>().Add(this, "back", Key.Escape, Key.ControllerEast, Key.ControllerBack);
    }

    protected override void Enabled()
    {
        Group group = Object.Need<Group>();
        group.ShowAt(0);
        group.FadeTo(1, FadeSeconds);
        _since = new(ShownSince.UnseenSeconds);
    }

    /// <summary>
    /// Closes late in the step, so that other code that reacts to the same key still finds this open.
    /// </summary>
    protected override void LateUpdate()
    {
        // The first presses are meant for what lies behind, and so are those of a player who keeps walking.
        Object.Need<Group>().letsThrough = !_since.TakesPresses;
        if (_back.WasPressed && UIManager.Instance.CurrentOpenPopup is null)
            Close();
    }

    protected override void Disabled()
    {
        Put(_shown);
        _shown = null;
    }

    void Go()
    {
        string? chapter = _shown?.chapterId;
        Close();
        if (chapter is not null && GameManager.Instance.ActivePlayer is { } hero)
            Game.Scenes.Find<StairGate>()?.ShowChapter(hero, chapter);
    }

    /// <summary>Hides an introduction, and ends its animation for the next time.</summary>
    static void Put(NewFeature? feature)
    {
        if (feature is null)
            return;
        feature.Game.Tweens.Kill(feature.icon.Object);
        feature.icon.Object.LocalScale = Vector2.One;
        feature.Object.IsOn = false;
    }
}
