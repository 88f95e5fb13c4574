using System.Collections;
using Engine;

namespace Audio.BGM;

/// <summary>
/// Turns what happens into a state of the music, and the state into a track and a sound. This file orders the events;
/// what a state does stands in BgmDirector.States.cs.
/// </summary>
public partial class BgmDirector : Component
{
    readonly List<PendingEvent> _queue = [];
    BgmState _stateBeforeDeath;
    BgmContext _contextBeforeDeath;
    bool _lowHpOverlay,
        _isPaused,
        _isProcessing,
        _hasBegun;

    public bool IsInitialized { get; private set; }

    public void Raise(BgmEvent happened, BgmContext context)
    {
        if (!IsInitialized)
            return;
        BgmEventPriority priority = PriorityOf(happened);
        if (priority == BgmEventPriority.Critical)
        {
            _queue.Clear();
            Process(happened, context);
            return;
        }
        // Behind all that are as urgent.
        int place = _queue.Count;
        while (place > 0 && _queue[place - 1].Priority < priority)
            place--;
        _queue.Insert(place, new(happened, context, priority));
        if (_hasBegun)
            ProcessAll();
    }

    /// <summary>
    /// The first track unpacks when the first picture is there: sooner, it would take memory and cores from that.
    /// </summary>
    IEnumerator Co_Begin()
    {
        yield return Wait.Shown;
        _hasBegun = true;
        ProcessAll();
    }

    void ProcessAll()
    {
        if (_isProcessing)
            return;
        _isProcessing = true;
        try
        {
            while (_queue.Count > 0)
            {
                PendingEvent next = _queue[0];
                _queue.RemoveAt(0);
                Process(next.Event, next.Context);
            }
        }
        finally
        {
            _isProcessing = false;
        }
    }

    static BgmEventPriority PriorityOf(BgmEvent happened) =>
        happened switch
        {
            BgmEvent.Resurrected or BgmEvent.StopBgm => BgmEventPriority.Critical,
            BgmEvent.PlayerDied => BgmEventPriority.High,
            // The game begins with the title's music unless another place has asked for its own.
            BgmEvent.AppBoot or BgmEvent.LowHp or BgmEvent.HpRecovered or BgmEvent.Pause or BgmEvent.Resume =>
                BgmEventPriority.Background,
            _ => BgmEventPriority.Normal,
        };

    void Process(BgmEvent happened, in BgmContext context)
    {
        if (StateAfter(happened, context) is { } state)
        {
            Apply(state, context);
            return;
        }
        switch (happened)
        {
            case BgmEvent.PlayerDied:
                // Wherever that was: a hero can also fall, and rise again, where there is no stage.
                if (CurrentState != BgmState.DeathReverb)
                {
                    _stateBeforeDeath = CurrentState;
                    _contextBeforeDeath = _currentContext;
                }
                Apply(BgmState.DeathReverb, context);
                break;
            case BgmEvent.Resurrected:
                if (CurrentState == BgmState.DeathReverb)
                    Apply(_stateBeforeDeath, _contextBeforeDeath);
                else
                    ReapplyOverlayFx();
                break;
            case BgmEvent.LowHp:
                _lowHpOverlay = true;
                if (CurrentState != BgmState.DeathReverb)
                    ApplyFx(BgmFxPresetId.LowHp);
                break;
            case BgmEvent.HpRecovered:
                _lowHpOverlay = false;
                if (CurrentState != BgmState.DeathReverb)
                    ApplyFx(BgmFxPresetId.Normal);
                break;
            case BgmEvent.Pause:
                _isPaused = true;
                ApplyFx(BgmFxPresetId.Pause);
                break;
            case BgmEvent.Resume:
                _isPaused = false;
                ReapplyOverlayFx();
                break;
            case BgmEvent.StopBgm:
                StopBgm(StopSeconds);
                break;
        }
    }

    /// <summary>Null for what changes more than the state, or only the sound.</summary>
    BgmState? StateAfter(BgmEvent happened, in BgmContext context) =>
        happened switch
        {
            BgmEvent.AppBoot when CurrentState == BgmState.None => BgmState.Title,
            BgmEvent.EnterTitle => BgmState.Title,
            BgmEvent.EnterCamp => BgmState.Camp,
            BgmEvent.EnterTutorial => BgmState.Tutorial,
            BgmEvent.EnterRoom => StateOf(context.RoomType),
            BgmEvent.StageCleared => BgmState.VictoryOutro,
            BgmEvent.PlayerDefeated => BgmState.GameOver,
            _ => null,
        };

    static BgmState StateOf(RoomType room) =>
        room switch
        {
            RoomType.Lobby => BgmState.Camp,
            RoomType.KarmaShop => BgmState.HazelRoom,
            RoomType.CombatNoSecret or RoomType.CombatWithSecret => BgmState.StageCombat,
            RoomType.Blessing => BgmState.StageBlessing,
            RoomType.Shop => BgmState.StageShop,
            RoomType.BlessRearrange => BgmState.StageBlessRearrange,
            RoomType.Pot => BgmState.StagePot,
            RoomType.TreasureBox => BgmState.StageTreasureBox,
            RoomType.Boss => BgmState.StageBoss,
            RoomType.GoldenGhoul => BgmState.StageGoldenGhoul,
            RoomType.Stardust => BgmState.StageStardust,
            RoomType.BorderBlockade => BgmState.StageBorderBlockade,
            RoomType.TrialOfBlasphemer => BgmState.StageWave,
            RoomType.IcePuzzle => BgmState.StageIcePuzzle,
            RoomType.Sokoban => BgmState.StageSokoban,
            _ => BgmState.StageOther,
        };

    readonly record struct PendingEvent(BgmEvent Event, BgmContext Context, BgmEventPriority Priority);
}
