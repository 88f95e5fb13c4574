using Engine;

/// <summary>
/// Two panels: one guides the player through the measurement of his timing, the other shows the result until the song
/// begins. They are never seen together.
/// </summary>
public sealed class TuningPanels : Component
{
    public const int None = 0,
        Guide = 1,
        Complete = 2;

    const float HideSeconds = 0.2f,
        ShowSeconds = 0.4f;

    public required Box guide,
        complete;
    public required Text beat,
        progress,
        result;

    Sequence? _tween;
    int _state;

    public void Set(int state)
    {
        if (state == _state)
            return;
        _state = state;
        _tween?.Kill();
        _tween = Game.Tweens.Sequence(this);
        foreach (Box panel in (ReadOnlySpan<Box>)[guide, complete])
            if (panel.Object is { IsOn: true } shown)
                _tween.Join(shown.ScaleTo(0, HideSeconds).With(Ease.InBack).OnCompleted(() => shown.IsOn = false));
        if (state is Guide or Complete)
        {
            SceneObject next = (state == Guide ? guide : complete).Object;
            _tween
                .Call(() =>
                {
                    next.LocalScale = new(0);
                    next.IsOn = true;
                })
                .Append(next.ScaleTo(1, ShowSeconds).With(Ease.OutBack));
        }
        _tween.InRealTime();
    }

    public void Show(MoonCollectSession session)
    {
        if (_state == Guide)
        {
            Write(beat, session.CalibrationBeatLabel);
            Write(progress, session.CalibrationProgress);
        }
        else if (_state == Complete)
            Write(
                result,
                session is { CalibrationFinished: true, CalibrationApplied: false }
                    ? session.CalibrationResult
                    : Game.Of<Texts>().Get("festival.begins")
            );
    }

    protected override void Created()
    {
        guide.Object.IsOn = false;
        complete.Object.IsOn = false;
    }

    protected override void Disabled() => _tween?.Kill(atEnd: true);

    /// <summary>Writes only what has changed, since each text that is set has to be laid out anew.</summary>
    static void Write(Text text, string now)
    {
        if (text.Value != now)
            text.Value = now;
    }
}
