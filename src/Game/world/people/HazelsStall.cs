/// <summary>The counter in front of Hazel. Touching it is the same as talking to her.</summary>
public sealed class HazelsStall : NamedFeature
{
    public override BreakType FeatureBreakType => BreakType.Interact;

    public override void Interact(Player player) => Game.Scenes.Find<Npc_Hazel>()?.Interact(player);
}
