using Audio.BGM;

/// <summary>Chooses the music of a room. In a passage and in a resting place the music before it goes on.</summary>
static class RoomMusic
{
    public static bool HasOwn(RoomType type) => type is not (RoomType.Passage or RoomType.Rest);

    public static void Play(RoomType type)
    {
        StageType stage = SaveLoadDataManager.Instance.CurrentStage;
        if (stage == StageType.Tutorial)
            Bgm.Raise(BgmEvent.EnterTutorial, default);
        else if (type == RoomType.Lobby)
            Bgm.Raise(BgmEvent.EnterCamp, new(RoomType.Empty, stage));
        else if (HasOwn(type))
            Bgm.Raise(BgmEvent.EnterRoom, new(type, stage));
    }
}
