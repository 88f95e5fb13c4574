using Audio.SFX;

/// <summary>
/// Says whether the blessing of an altar may be taken now, and tells a player who touches the altar at another time why
/// he gets nothing.
/// </summary>
sealed class AltarAccess(BlessingAltarController altar, AltarTaking taking)
{
    const int LobbyFloor = 1;

    /// <summary>Only the altar of the lobby is open, once in each cycle of the camp.</summary>
    public bool IsOpenInCamp =>
        BlessingAltarController.IsCamp
        && altar.Room?.Type == RoomType.Lobby
        && SaveLoadDataManager.Instance.Progress
            is { currentFloorInStage: LobbyFloor, campTempleBlessingConsumedThisCycle: false };

    /// <summary>
    /// True outside the wave mode. There an altar that the hero has chosen stays open until he has laid its blessing.
    /// </summary>
    public bool IsOpenBetweenWaves =>
        altar.Waves is not { } waves || waves.IsBlessingChoiceAvailable(altar.Room) || waves.IsSelectedBlessing(altar);

    /// <summary>There is nobody left to fight around the altar.</summary>
    public bool IsRoomClear =>
        BlessingAltarController.IsCamp
        || altar.Room is { } room && (!room.IsCombatRoomType || room.IsCleared && room.GetAliveEnemyCount() == 0);

    /// <summary>Does nothing if the blessing can be taken.</summary>
    public void TellWhyNot()
    {
        if (BlessingAltarController.IsCamp)
        {
            if (!taking.IsUnderWay && SaveLoadDataManager.Instance.Progress.campTempleBlessingConsumedThisCycle)
                Refuse("UI_Statue_Spent");
        }
        // The hero's hat may hide what is left of the altar, so it can't be seen that it is empty.
        else if (taking.IsTaken)
            Refuse("UI_Altar_Spent", SfxId.World_Wall_Hit);
        else if (!IsRoomClear && altar.HasDirectionGuideTarget)
            Refuse("UI_Foes_First");
    }

    void Refuse(string why, SfxId sound = SfxId.UI_Error)
    {
        Sfx.PlayAt(sound, altar.Object.Position);
        InGameMessageManager.Instance.ShowLocalizedMessage(why, altar.Object, InGameMessageManager.Warning);
    }
}
