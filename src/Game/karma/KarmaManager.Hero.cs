/// <summary>What karma gives the hero of a run, and what it costs.</summary>
public partial class KarmaManager
{
    int _activeSkillBlocks;

    /// <summary>From the cell that the hero leaves to the one that it goes to.</summary>
    public event Action<Grid, Grid>? OnPlayerAboutToMove;

    /// <summary>While it lasts, the hero can't charge its skill.</summary>
    public bool IsActiveSkillUseBlocked => _activeSkillBlocks > 0;

    public void NotifyPlayerAboutToMove(Grid fromGrid, Grid toGrid) => OnPlayerAboutToMove?.Invoke(fromGrid, toGrid);

    /// <summary>A hero that was made anew gets the cards of the run.</summary>
    public void LoadFromRuntime(Player player)
    {
        Cards.Restore(player);
        Gauge.Settle(save: false, emitEvent: true);
    }

    /// <summary>Takes back what the cards of the run did to the hero.</summary>
    public void CleanUpAppliedEffects() => Cards.CleanUp();

    /// <summary>What a card has brought over the hero for some floors comes nearer to its end.</summary>
    public void AdvanceNegativeKarmaFloor(int fromFloor, int toFloor) => Cards.Advance(KeyOf(fromFloor), KeyOf(toFloor));

    /// <summary>Some cards make all enemies of a floor elites.</summary>
    public bool ShouldForceEliteSpawn(int targetFloor) => false;

    /// <param name="refillLayersToTarget">Also gives back what was broken.</param>
    public void ReapplySessionShield(Player player, bool refillLayersToTarget) { }

    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    public int GetKarmaShieldContributionForSave() => 0;

    /// <summary>Each segment of a classic run begins at floor 0 again, but curses count on.</summary>
    static int KeyOf(int floor) => StageManager.GetStableRoomSaveKeyForLinearFloor(floor, SaveLoadDataManager.Instance?.Progress);
}
