using System.Collections;
using Engine;
using ChoiceCard = KarmaChoiceUIController.ChoiceCard;

/// <summary>Lets the skip card appear after the others: it fades in while it turns once around itself.</summary>
sealed class SkipCardPresentation(KarmaChoiceUIController row)
{
    const float OpenFadeDelay = 0.9166667f,
        OpenFadeDuration = 0.2666666f,
        RerollRotateDelay = 0.1666667f,
        RerollRotateDuration = 0.5f;

    Routine? _running;

    /// <summary>How clearly the skip card is seen, from 0 to 1.</summary>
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

    /// <param name="runner">
    /// Runs the animation. It ends when this component does, or when the row gets new cards.
    /// </param>
    public void PlayAtOpening(Component runner) => Play(runner, OpenFadeDelay, OpenFadeDuration);

    /// <inheritdoc cref="PlayAtOpening"/>
    public void PlayAtReroll(Component runner) => Play(runner, RerollRotateDelay, RerollRotateDuration);

    public void Stop()
    {
        _running?.Stop();
        Alpha = 1;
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
            .With(Ease.Linear);
    }
}
