/// <summary>What karma gives the hero of a run.</summary>
public partial class KarmaManager
{
    public void LoadFromRuntime(Player player) { }

    /// <param name="refillLayersToTarget">Also gives back what was broken.</param>
    public void ReapplySessionShield(Player player, bool refillLayersToTarget) { }

    /// <summary>The part of the hero's shield that is granted anew at each load.</summary>
    public int GetKarmaShieldContributionForSave() => 0;
}
