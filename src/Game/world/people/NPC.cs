/// <summary>A person. The hero talks to one by touching.</summary>
public class NPC : NamedFeature
{
    public override BreakType FeatureBreakType => BreakType.Interact;
}
