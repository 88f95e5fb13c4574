/// <summary>When a player has a door of the camp. <see cref="CampUnlocks"/> says what each means.</summary>
public enum CampUnlock
{
    /// <summary>Ever since he has a camp.</summary>
    Essentials = 0,
    Always,

    /// <summary>He has woken up there.</summary>
    WakeUp,

    /// <summary>He has drawn his first hero.</summary>
    FirstHero,
    ThirdStage,
    Stones,
    Astra,
    DailyGifts,

    /// <summary>Star gems are sold here.</summary>
    Gems,

    /// <summary>There is a page where players meet.</summary>
    Community,
}
