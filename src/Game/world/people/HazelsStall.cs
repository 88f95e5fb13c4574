/// <summary>The counter before Hazel. A hero who taps it talks to her.</summary>
public sealed class HazelsStall : NamedFeature
{
    public override BreakType FeatureBreakType => BreakType.Interact;

    public override void Interact(Player player) => Game.Scenes.Find<Npc_Hazel>()?.Interact(player);
}
