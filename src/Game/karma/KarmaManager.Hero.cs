/// <summary>What karma gives the hero of a run.</summary>
public partial class KarmaManager
{
    public void LoadFromRuntime(Player player) { }

    /// <param name="refillLayersToTarget">Also gives back what was broken.</param>
    public void ReapplySessionShield(Player player, bool refillLayersToTarget) { }

    /// <summary>Takes back what the cards of the run did to the hero.</summary>
    public void CleanUpAppliedEffects() { }

    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    public int GetKarmaShieldContributionForSave() => 0;
}
