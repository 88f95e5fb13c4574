using Engine;

/// <summary>
/// Decides where rooms lie. The world is cut into squares, one for each room: floors fill row after row from the lower
/// left, and the rows above them are kept for rooms beside the floors.
/// </summary>
public sealed class RoomSquares(StageManager stage)
{
    /// <summary>How many floors there is a place for.</summary>
    public int ForFloors => Across * Math.Max(1, stage.worldGridSize.y / StageManager.ROOM_SIZE);

    int Across => Math.Max(1, stage.worldGridSize.x / StageManager.ROOM_SIZE);

    /// <summary>Includes the rows for rooms beside the floors.</summary>
    public Vector2Int WorldSize =>
        new(
            stage.worldGridSize.x,
            stage.worldGridSize.y
                + Math.Max(1, (stage.reservedSpecialSlotCount + Across - 1) / Across) * StageManager.ROOM_SIZE
        );

    public Vector2Int OfFloor(int floor) => new(floor % Across, floor / Across);

    /// <summary>Encounters count from 1. Those beyond the last place share it.</summary>
    public Vector2Int BesideFloors(int encounterId)
    {
        int place = Math.Max(0, encounterId - 1);
        if (place >= stage.reservedSpecialSlotCount)
        {
            Log.Warning(
                $"[SecretRoom] Encounter index exceeded reserved special slot capacity. encounterId={encounterId}, "
                    + $"reservedCount={stage.reservedSpecialSlotCount}"
            );
            place = Math.Max(0, stage.reservedSpecialSlotCount - 1);
        }
        return OfFloor(ForFloors + place);
    }

    public void MakeWorld()
    {
        GridRepository cells = GridRepository.Instance;
        cells.RenewMainWorld(WorldSize);
        cells.SetActiveContext(GridContextType.MainWorld);
    }

    public void MakeSideSandbox() =>
        GridRepository.Instance.InitializeSideSandbox(
            new Grid?[stage.secretGridSize.x, stage.secretGridSize.y],
            stage.sideSandboxWorldOrigin
        );
}
