/// <summary>The way out of a room. It is closed while there is somebody to fight.</summary>
public class Portal : GridCover
{
    public bool IsOpen { get; private set; }
    public bool IsLocked => !IsOpen;

    public virtual void Lock() => IsOpen = false;
    public virtual void Unlock() => IsOpen = true;

    public override bool BlocksMovement(MovementType moveType) => !IsOpen;
    public override void OnCharacterEnter(Character character) { }
    public override void OnCharacterLeave(Character character) { }
}
