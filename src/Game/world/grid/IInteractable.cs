/// <summary>Answers a hero who taps into its cell.</summary>
public interface IInteractable
{
    /// <summary>The thing is so low that a hero who stands before it hides it.</summary>
    bool IsLow => false;

    /// <summary>Bumping into the thing on the way opens it, too.</summary>
    bool OpensInPassing => true;

    void Interact(Player player);
}
