using System.Numerics;
using Engine;

/// <summary>
/// Says what has just opened in the camp. It is no popup of the stack: play goes on, and only its button or Escape
/// closes it.
/// </summary>
public sealed class NewContentPopup : Component
{
    const float PopDelaySeconds = 0.06f,
        PopSeconds = 0.3f,
        FadeSeconds = 0.12f,
        UnseenSeconds = 0.4f;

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
    public required Button closeButton;

    InputAction? _back;
    NewFeature? _shown;
    double _seenAt;
    bool _isHeard;

    /// <summary>False when there is nothing to be introduced yet.</summary>
    public bool Open(NewFeature feature)
    {
        if (!feature.isReady)
            return false;
        Put(_shown);
        Object.IsOn = true;
        _shown = feature;
        feature.Object.IsOn = true;
        feature.icon.Object.LocalScale = Vector2.Zero;
        feature.icon.Object.ScaleTo(1, PopSeconds).With(Ease.OutBack).After(PopDelaySeconds).InRealTime();
        return true;
    }

    public void Close() => Object.IsOn = false;

    protected override void Created()
    {
        Object.UsesRealTime = true;
        chapter2.title.Show("new_content.chapter", 2);
        closeButton.Authored += Close;
        _back = Game.Of<Input>().Add(this, "back", Key.Escape, Key.ControllerEast, Key.ControllerBack);
    }

    protected override void Enabled()
    {
        Group group = Object.Need<Group>();
        group.ShowAt(0);
        group.FadeTo(1, FadeSeconds);
        _seenAt = Clock.RealTime + UnseenSeconds;
        _isHeard = false;
    }

    /// <summary>Closes late, so that others who hear the same key still see this open.</summary>
    protected override void LateUpdate()
    {
        // Presses that come together with this are meant for what lies behind, and so are those of a hero who walks on.
        _isHeard |= Clock.IsRealOver(_seenAt) && Game.Own<RestingHands>().HaveRested(_seenAt);
        Object.Need<Group>().letsThrough = !_isHeard;
        if (_back is { WasPressed: true } && UIManager.Instance.CurrentOpenPopup is null)
            Close();
    }

    protected override void Disabled()
    {
        Put(_shown);
        _shown = null;
    }

    /// <summary>Hides a part of the game, whole again for the next time.</summary>
    static void Put(NewFeature? feature)
    {
        if (feature is null)
            return;
        feature.Game.Tweens.Kill(feature.icon.Object);
        feature.icon.Object.LocalScale = Vector2.One;
        feature.Object.IsOn = false;
    }
}
