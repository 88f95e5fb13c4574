/*
 * Names the states of the music, whose numbers matter: BgmStates.IsOfStage tests 4 to 14 as one
 * range and has to list later ones, such as StageWave, singly.
 */
namespace Audio.BGM;

public enum BgmState
{
    None = 0,
    Title = 1,
    Camp = 2,
    Tutorial = 3,
    StageCombat = 4,
    StageBoss = 5,
    StageShop = 6,
    StageBlessing = 7,
    StagePot = 8,
    StageTreasureBox = 9,
    StageBlessRearrange = 10,
    StageGoldenGhoul = 11,
    StageStardust = 12,
    StageBorderBlockade = 13,
    StageOther = 14,
    DeathReverb = 15,
    GameOver = 16,
    VictoryOutro = 17,
    HazelRoom = 18,
    Stopped = 19,
    StageWave = 20,
    StageIcePuzzle = 21,
    StageSokoban = 22,
}
