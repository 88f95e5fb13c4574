/// <summary>Where lights on the floor lead. A lesson switches on all places of one kind.</summary>
public enum TutorialFloorTriggerType
{
    None = 0,
    Guide_FirstDoor = 1,

    // Lessons switch on these two, but no room has a place for them: the hero sees by himself where to go next.
    Guide_AfterAlter = 2,
    Guide_AfterAlter2 = 3,

    Guide_RoomClearAlter = 4,
    Guide_Camp = 5,
    Guide_Obstacle = 6,
    Guide_Pickaxe = 7,
    Guide_Floor2Door = 8,
    Guide_Floor3Door = 9,
    Guide_Floor4Door = 10,
}
