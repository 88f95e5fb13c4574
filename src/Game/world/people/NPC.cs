/// <summary>Somebody who lives here. A tap speaks to him.</summary>
public class NPC : NamedFeature
{
    public override BreakType FeatureBreakType => BreakType.Interact;
}
