using Engine;

/// <summary>
/// The two buttons on the map that give rewards without a fight: one sweeps a cleared stage, and the other wins the
/// missing stars of easy stages.
/// </summary>
public sealed class StageSweeping : Component
{
    /// <summary>Wins all easy stars of the chapter at once.</summary>
    public required Button autoClearButton;
    public required Box autoClear;

    /// <summary>Switches the entry button between a run and a sweep.</summary>
    public required Button sweepToggleButton;
    public required Image sweepToggleImage;
    public required Picture sweepOn,
        sweepOff;
    public required Box sweepToggle;

    StageChoice _choice = null!; // Show comes before anybody can press a button.
    bool _isWinningStars;

    /// <summary>A request has begun or ended, perhaps after the map has closed.</summary>
    public event Action? Changed;

    /// <summary>The entry button sweeps the stage.</summary>
    public bool IsChosen { get; private set; }

    /// <summary>The server is being asked for a sweep.</summary>
    public bool IsUnderWay { get; private set; }

    /// <summary>
    /// Called when the map opens. A sweep that is still under way goes on locking the map, since the server may end an
    /// open run for it.
    /// </summary>
    public void Reset() => IsChosen = false;

    public void Show(StageChoice choice)
    {
        _choice = choice;
        sweepToggle.Object.IsOn =
            choice.Chosen is { Setting: not null, Route: var route } && CampaignProgressService.IsStageCleared(route);
        IsChosen &= sweepToggle.Object.IsOn;
        sweepToggleImage.picture = IsChosen ? sweepOn : sweepOff;
        autoClear.Object.IsOn =
            choice.Difficulty != CampaignDifficulty.Hard
            && !_isWinningStars
            && CampaignAllClear.Candidates(choice, out _).Count > 0;
    }

    public void Toggle() => IsChosen = !IsChosen;

    /// <inheritdoc cref="StageSweep.Ask"/>
    public void Ask(StageChoice choice, int multiplier, int seeds, Func<bool> isFree) =>
        StageSweep.Ask(choice.Catalog, choice.Chosen.Route, multiplier, seeds, isFree, isUnderWay =>
        {
            IsUnderWay = isUnderWay;
            Changed.Tell("campaign");
        });

    protected override void Created() => autoClearButton.Clicked += AskForStars;

    void AskForStars() =>
        Popups.Get<AllClearPopup>().Open(() => WinStars().Watch("winning stars without a fight"), null);

    Task WinStars() => CampaignAllClear.Take(_choice, isUnderWay =>
        {
            _isWinningStars = isUnderWay;
            Changed.Tell("campaign");
        });
}
