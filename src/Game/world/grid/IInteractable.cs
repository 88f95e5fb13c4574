/// <summary>Something on a cell that reacts when the hero touches it.</summary>
public interface IInteractable
{
    /// <summary>The thing is so low that a hero who stands just below it hides it.</summary>
    bool IsLow => false;

    /// <summary>The hero also opens it by walking into it on his way.</summary>
    bool OpensInPassing => true;

    void Interact(Player player);
}
