/// <summary>Keeps a cell free for a boss who is about to come. Nobody sees it.</summary>
public sealed class PendingBossSpawnGridCover : GridCover
{
    public override bool BlocksMovement(MovementType moveType) => true;

    public override void OnCharacterEnter(Character character) { }

    public override void OnCharacterLeave(Character character) { }
}
