/// <summary>A hero.</summary>
public partial class Player : Character
{
    public PlayerType playerType;

    /// <summary>Heroes act a little faster than their records say.</summary>
    public static void ApplyBaseActionSpeedMetaModifier(AttributeSystem stats) { }
}
