/// <summary>What karma gives the hero of a run.</summary>
public partial class KarmaManager
{
    /// <summary>From the cell that the hero leaves to the one that it goes to.</summary>
    public event Action<Grid, Grid>? OnPlayerAboutToMove;

    /// <summary>While it lasts, the hero can't charge its skill.</summary>
    public bool IsActiveSkillUseBlocked => false;

    public void NotifyPlayerAboutToMove(Grid fromGrid, Grid toGrid) => OnPlayerAboutToMove?.Invoke(fromGrid, toGrid);
    public void LoadFromRuntime(Player player) { }

    /// <param name="refillLayersToTarget">Also gives back what was broken.</param>
    public void ReapplySessionShield(Player player, bool refillLayersToTarget) { }

    /// <summary>Takes back what the cards of the run did to the hero.</summary>
    public void CleanUpAppliedEffects() { }

    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    public int GetKarmaShieldContributionForSave() => 0;
}
