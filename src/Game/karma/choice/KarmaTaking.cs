using System.Collections;
using Engine;

/// <summary>
/// The button that takes a card. It fills before the player's eyes, and a press counts when it is full: until then it
/// may still have been meant for the fight.
/// </summary>
sealed class KarmaTaking(KarmaSelectUI screen)
{
    const float FooterSeconds = 0.15f,
        MostThumbSeconds = 4,
        MostRoomSeconds = 1.5f,
        ReadingSeconds = 2.5f,
        MostReadingSeconds = 10,
        HeardSeconds = 0.15f,
        HeardBy = 0.04f;

    /// <summary>A press that comes so shortly before the button is full counts as soon as it is.</summary>
    const float EarlySeconds = 0.5f;

    /// <summary>
    /// Whoever has looked at the cards for so long without a press is reading them, and no longer pressing words away.
    /// </summary>
    const float LookingSeconds = 1.6f;

    /// <summary>The player has moved or clicked a card, so he knows that they are there.</summary>
    bool _isLookedAt;

    /// <summary>The button is almost full, and a press on it can't be meant for the fight.</summary>
    bool _isAlmostReady;

    /// <summary>The player has pressed the button then.</summary>
    bool _isAwaited;

    public void Forget() => _isLookedAt = _isAlmostReady = _isAwaited = false;

    /// <summary>To be called when the player moves or clicks a card: he has changed his mind.</summary>
    public void LookAtCards() => (_isLookedAt, _isAwaited) = (true, false);

    /// <summary>Takes back a press that waits until the button is full.</summary>
    public void TakeBackPress() => _isAwaited = false;

    /// <summary>
    /// The button isn't full yet. It nods if the press will count in a moment, and else it trembles.
    /// </summary>
    public void PressEarly()
    {
        if (!_isAlmostReady)
        {
            EarlyPresses.Tremble(screen.selectButton);
            return;
        }
        _isAwaited = true;
        screen.Game.Tweens.Kill(screen.selectButton, atEnd: true);
        screen.selectButton.Swell(HeardBy, HeardSeconds);
    }

    /// <summary>Carries out the press that has waited, once the button can be pressed.</summary>
    public void GoOn()
    {
        if (!_isAwaited || screen.footer.isLocked)
            return;
        _isAwaited = false;
        screen.selectButton.Press();
    }

    /// <summary>
    /// Fills the button. It fills only while the player looks at the cards or has stopped fighting, and waits
    /// otherwise.
    /// </summary>
    public IEnumerator Co_Fill()
    {
        bool isNew = screen.words.AreShown;
        if (isNew)
        {
            yield return screen.words.Co_AwaitPress();
            screen.filling.ForgetMouse();
        }
        PointingHand pointing = Game.Own<PointingHand>();
        Group footer = screen.footer;
        // Whoever has pressed one bubble after the other away goes on for a while, and hasn't read the cards yet.
        var shown = new ShownSince(leastRestSeconds: isNew ? LookingSeconds : ShownSince.FightRestSeconds);
        screen.filling.Begin();
        screen.Game.Tweens.ValueTo(footer, () => footer.alpha, alpha => footer.alpha = alpha, 1, FooterSeconds);
        for (float seconds = 0; seconds < screen.buttonEnableDelay; )
        {
            screen.filling.Filled = seconds / screen.buttonEnableDelay;
            yield return null;
            bool haveHandsRested = isNew
                ? shown.HasLasted(shown.HaveHandsRested ? ReadingSeconds : MostReadingSeconds)
                : shown.TakesPresses || screen.HaveHandsRested;
            // A thumb that steers the hero on the screen may lie just where the button is now.
            bool hasThumbRested =
                pointing.HasThumbRested(inSeconds: screen.buttonEnableDelay) || shown.HasLasted(MostThumbSeconds);
            bool hasStoppedFighting = haveHandsRested && hasThumbRested;
            // A click in the beat of the fight was still meant for the room, even if it has met a card. But whoever
            // goes on like that looks at one card after the other.
            bool isLookedAt = _isLookedAt && (shown.WasLookedAt || shown.HasLasted(MostRoomSeconds));
            if (isLookedAt || screen.filling.IsPointedAt || hasStoppedFighting || _isAwaited)
                seconds += Clock.StepSeconds;
            _isAlmostReady = hasStoppedFighting && seconds > screen.buttonEnableDelay - EarlySeconds;
        }
        _isAlmostReady = false;
        screen.filling.Filled = 1;
    }
}
