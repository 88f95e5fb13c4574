/// <summary>What the heroes who stay behind give to the one who fights.</summary>
public partial class SupportPassiveManager : Singleton<SupportPassiveManager>
{
    public void ApplyPermanentUpgradesTo(AttributeSystem stats, Player hero) { }
}
