using Engine;

/// <summary>The stones that a player has found and set.</summary>
public partial class StoneManager
{
    public static StoneManager? Instance => Game.Find<StoneManager>();

    public void ApplyPermanentUpgradesTo(AttributeSystem stats) { }
    public bool IsStableCombatPowerSource(object source) => false;
}
