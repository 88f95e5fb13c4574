using Engine;

/// <summary>The karma of the run: how near the next level is, and how many were reached.</summary>
public sealed class KarmaGaugeUIController : Component
{
    public required Slider slider;
    public required Text gradeText;
    public float animDuration = 0.25f;
    public bool useUnscaledTime = true;

    Tween? _filling;

    public void Refresh(bool animated)
    {
        KarmaManager karma = KarmaManager.Instance;
        gradeText.Value = AnimatedCurrencyDisplay.FormatNumber((int)karma.CurrentKarmaPoints);
        // The gauge stays full until the card is taken.
        float target = karma.Choices.IsOwed ? 1 : karma.CurrentFractionalPoints;
        _filling?.Kill();
        if (!animated || animDuration <= 0 || !IsActive)
            slider.Set(target);
        else
            _filling = Game
                .Tweens.ValueTo(this, () => slider.value, part => slider.Set(part), target, animDuration)
                .With(Ease.Linear)
                .InRealTime(useUnscaledTime);
    }

    protected override void Enabled()
    {
        KarmaManager.Instance.OnKarmaChanged += KarmaChanged;
        Refresh(animated: false);
    }

    /// <summary>Prepares the choice of a card, whose first one would come late otherwise.</summary>
    protected override void Started() => PopupCanvasManager.Instance.GetPopup<KarmaSelectUI>().Rehearse();

    protected override void Disabled()
    {
        KarmaManager.Instance.OnKarmaChanged -= KarmaChanged;
        _filling?.Kill();
    }

    void KarmaChanged(int level) => Refresh(animated: true);
}
