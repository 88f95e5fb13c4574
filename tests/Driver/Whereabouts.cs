/// <summary>Where the hero is, for all who wait until he is somewhere.</summary>
public static class Whereabouts
{
    /// <summary>In a room of a run, and no way to another one is under way.</summary>
    public static bool IsInRun =>
        GameManager.InstanceOrNone
            is {
                CurrentState: GameManager.GameState.InRun,
                onTransition: false,
                CurrentRoomPhase: not GameManager.RoomPhase.None
            };

    public static bool IsInCamp =>
        GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.Camp, onTransition: false };

    /// <summary>In the camp, and its player sees it.</summary>
    public static bool IsHome => IsInCamp && TransitionCanvasManager.InstanceOrNone is { IsCovered: false };

    /// <summary>In the camp, where he can walk, and nothing opens by itself any more.</summary>
    public static bool IsFreeInCamp =>
        IsInCamp
        && GameManager.Instance is { Home.IsUnderWay: false, Arrival.Hold.IsHeld: false } play
        && CampArrivalFlowManager.Instance.IsIdle
        && !play.InGamePlayPauseCheck();

    /// <summary>What stood in the way of something that never happened.</summary>
    public static string Describe()
    {
        GameManager? game = GameManager.InstanceOrNone;
        RoomController? room = game?.CurrentRoom;
        Player? hero = game?.ActivePlayer;
        return $"{game?.CurrentState} in {room?.roomData.PrefabName}, cleared={room?.IsCleared}, "
            + $"hero on {hero?.ThisGrid} ({hero?.CurrentState}), "
            + $"popup={UIManager.InstanceOrNone?.CurrentOpenPopup?.Object.Name}, "
            + $"covered={TransitionCanvasManager.InstanceOrNone?.IsCovered}, transition={game?.onTransition}, "
            + $"stopped={game?.onGameStop}, paused={game?.onPopupOpen}, room={room?.roomData.roomType}, "
            + $"held={game?.Arrival.Hold.IsHeld}, "
            + $"arriving={CampArrivalFlowManager.InstanceOrNone is { IsIdle: false }}";
    }
}
