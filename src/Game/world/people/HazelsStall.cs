/// <summary>Whoever comes to the counter means her.</summary>
public sealed class HazelsStall : GridFeature, IInteractable
{
    public override BreakType FeatureBreakType => BreakType.Interact;

    public void Interact(Player player) => Game.Scenes.Find<Npc_Hazel>()?.Interact(player);
}
