using System.Collections;
using Engine;
using ChoiceCard = KarmaChoiceUIController.ChoiceCard;

/// <summary>The way past the cards comes after them: out of the dark, and turning once around itself.</summary>
sealed class SkipCardPresentation(KarmaChoiceUIController row)
{
    const float OpenFadeDelay = 0.9166667f,
        OpenFadeDuration = 0.2666666f,
        RerollRotateDelay = 0.1666667f,
        RerollRotateDuration = 0.5f;

    Routine? _running;

    /// <summary>How clearly its card is seen, from 0 to 1.</summary>
    public float Alpha { get; private set; } = 1;
    public bool IsRunning => _running is { HasEnded: false };

    public void Hide()
    {
        Stop();
        if (row.SkipCard is null)
            return;
        Alpha = 0;
        row.UpdateCards();
    }

    /// <param name="runner">Runs the animation, which ends with it, or when the row is filled anew.</param>
    public void PlayAtOpening(Component runner) => Play(runner, OpenFadeDelay, OpenFadeDuration);

    /// <inheritdoc cref="PlayAtOpening"/>
    public void PlayAtReroll(Component runner) => Play(runner, RerollRotateDelay, RerollRotateDuration);

    public void Stop()
    {
        _running?.Stop();
        (_running, Alpha) = (null, 1);
        if (row.SkipCard is not { } card)
            return;
        row.Game.Tweens.Kill(card);
        card.way.Object.LocalScale = new(1);
    }

    void Play(Component runner, float delay, float seconds)
    {
        Hide();
        if (row.SkipCard is { } card)
            _running = runner.Run(Co_Reveal(card, delay, seconds));
    }

    IEnumerator Co_Reveal(ChoiceCard card, float delay, float seconds)
    {
        yield return Wait.RealSeconds(delay);
        yield return row
            .Game.Tweens.Run(card, seconds, part =>
            {
                Alpha = part;
                card.way.Object.LocalScale = new(Math.Abs(MathF.Cos(part * MathF.Tau)), 1);
                row.UpdateCards();
            })
            .With(Ease.Linear)
            .InRealTime();
    }
}
