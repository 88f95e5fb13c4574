/// <summary>Makes heroes faster for some hours.</summary>
public partial class ActionSpeedBoostManager
{
    public static void ApplyCurrentBoostModifier(AttributeSystem stats) { }
}
