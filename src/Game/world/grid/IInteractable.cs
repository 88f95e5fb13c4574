/// <summary>Answers a hero who taps into its cell.</summary>
public interface IInteractable
{
    void Interact(Player player);
}
