/// <summary>When a player gets a door of the camp. <see cref="CampUnlocks"/> says what each value means.</summary>
public enum CampUnlock
{
    /// <summary>As soon as the player has a camp.</summary>
    Essentials = 0,
    Always,

    /// <summary>After the player has woken up in the camp.</summary>
    WakeUp,

    /// <summary>After the player has drawn his first hero.</summary>
    FirstHero,
    ThirdStage,
    Stones,
    Astra,
    DailyGifts,

    /// <summary>Where star gems are sold.</summary>
    Gems,

    /// <summary>Where there is a page for players to meet.</summary>
    Community,
}
