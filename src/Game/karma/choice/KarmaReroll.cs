/*
 * Prepare stores the provider for one offer and hides both buttons, and ShowButton reveals one of
 * them once the popup lets the player act. A press then runs through AskAfterAd and Ask to the
 * provider, which hands its cards to Lay, and Lay starts the coroutine that swaps them. The footer
 * stays locked along that path, so each way out has to unlock it or leave that to a later step.
 */
using System.Collections;
using Engine;
using OutGame.Ads;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// Replaces the offered cards with others, once for each choice. It costs an ad, unless the player has paid to remove
/// ads.
/// </summary>
sealed class KarmaReroll(KarmaSelectUI screen)
{
    const float AwaySeconds = 0.3f,
        RiseSeconds = 0.25f,
        RisesFrom = 0.6f;

    Action<Action<List<KarmaChoiceData>>>? _provider;
    Routine? _turning;
    bool _isAdRunning;

    /// <summary>
    /// False before the first turn as well, when there is no routine yet.
    /// </summary>
    public bool IsTurning => _turning is { HasEnded: false };

    /// <summary>The reroll button that is shown; null when the player can't reroll.</summary>
    public Button? Button =>
        screen.rerollButton.IsActive ? screen.rerollButton
        : screen.rerollAdFreeButton.IsActive ? screen.rerollAdFreeButton
        : null;

    /// <param name="provider">Hands over the next cards; null when there are none.</param>
    public void Prepare(Action<Action<List<KarmaChoiceData>>>? provider)
    {
        // A turn left over from the previous offer would otherwise lay its cards over the new
        // ones.
        _turning?.Stop();
        (_provider, _isAdRunning) = (provider, false);
        HideButtons();
    }

    public void ShowButton()
    {
        screen.rerollButton.Object.IsOn = _provider is not null && ShopManager.Ads is not null;
        screen.rerollAdFreeButton.Object.IsOn = _provider is not null && ShopManager.Ads is null;
        if (Button is not { } shown)
            return;
        shown.Object.LocalScale = new(RisesFrom);
        shown.Object.ScaleTo(1, RiseSeconds).With(Ease.OutBack);
    }

    public async Task AskAfterAd()
    {
        if (_provider is null || IsTurning || _isAdRunning)
            return;
        _isAdRunning = true;
        screen.LockFooter(true);
        bool isEarned = await AdsManager.Earn(AdPlacement.ShopKarmaReroll);
        // Prepare clears the flag, so a changed flag or a closed popup means that the ad belonged
        // to an offer that is gone. The footer is then left alone.
        bool isMeant = _isAdRunning && screen.IsOpen;
        _isAdRunning = false;
        if (!isMeant)
            return;
        if (isEarned)
            Ask();
        else
            screen.LockFooter(false);
    }

    void Ask()
    {
        if (_provider is not { } provider || IsTurning)
            return;
        screen.LockFooter(true);
        try
        {
            provider(Lay);
        }
        catch (Exception problem)
        {
            // With locked buttons the player could never leave this popup.
            Log.Warning($"[KarmaSelect] no new cards: {problem.GetType().Name}: {problem.Message}");
            screen.LockFooter(false);
        }
    }

    void Lay(List<KarmaChoiceData> next)
    {
        // The provider may answer late, so the popup is checked again here.
        if (screen.IsOpen && !IsTurning)
            _turning = screen.Run(Co_Turn(next));
    }

    IEnumerator Co_Turn(List<KarmaChoiceData> next)
    {
        KarmaChoiceUIController row = screen.choiceController;
        screen.IsBusy = true;
        try
        {
            row.PrepareSkipCardHiddenForPresentation();
            row.TurnCardsAway();
            // With the default delay this waits 0.3 + 0.2 = 0.5 real seconds, so the cards are
            // exchanged only after they have turned away.
            yield return Wait.RealSeconds(AwaySeconds + screen.rerollChoicesRevealDelay);
            row.ShowChoices(next);
            row.TurnCardsOver(0);
            row.PlaySkipCardRerollPresentation(screen);
            // This limits the choice to one reroll, since the provider stays set.
            HideButtons();
            while (row.IsSkipPresentationRunning)
                yield return null;
        }
        finally
        {
            screen.IsBusy = false;
            screen.LockFooter(false);
        }
    }

    void HideButtons() => screen.rerollButton.Object.IsOn = screen.rerollAdFreeButton.Object.IsOn = false;
}
