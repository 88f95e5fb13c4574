namespace Audio.BGM;

public enum BgmEvent
{
    AppBoot = 0,
    EnterTitle = 1,
    EnterCamp = 2,
    EnterTutorial = 3,
    EnterRoom = 4,
    StageCleared = 5,
    PlayerDefeated = 6,
    PlayerDied = 7,
    Resurrected = 8,
    LowHp = 9,
    HpRecovered = 10,
    Pause = 11,
    Resume = 12,
    StopBgm = 13,
}

/// <summary>Which of several waiting events comes first. A critical one drops all others.</summary>
public enum BgmEventPriority
{
    Background = 0,
    Normal = 10,
    High = 20,
    Critical = 30,
}
