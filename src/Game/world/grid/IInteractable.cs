/// <summary>Answers a hero who taps into its cell.</summary>
public interface IInteractable
{
    /// <summary>So low that a hero who stands before it hides it.</summary>
    bool IsLow => false;

    void Interact(Player player);
}
