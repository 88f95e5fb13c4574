using Audio.BGM;

/// <summary>What is heard in a room. A passage and a resting place leave on what was heard before.</summary>
static class RoomMusic
{
    public static void Play(RoomType type)
    {
        StageType stage = SaveLoadDataManager.Instance.CurrentStage;
        if (stage == StageType.Tutorial)
            Bgm.Raise(BgmEvent.EnterTutorial, default);
        else if (type == RoomType.Lobby)
            Bgm.Raise(BgmEvent.EnterCamp, new(RoomType.Empty, stage));
        else if (type is not (RoomType.Passage or RoomType.Rest))
            Bgm.Raise(BgmEvent.EnterRoom, new(type, stage));
    }
}
