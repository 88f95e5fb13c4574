/// <summary>Answers a hero who taps into its cell.</summary>
public interface IInteractable
{
    /// <summary>So low that a hero who stands before it hides it.</summary>
    bool IsLow => false;

    /// <summary>Also for a hero who only bumps into it on his way.</summary>
    bool OpensInPassing => true;

    void Interact(Player player);
}
