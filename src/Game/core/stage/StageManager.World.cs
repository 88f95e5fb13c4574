using Engine;

/// <summary>
/// Where rooms lie. The world is cut into squares, one for each room: floors fill row after row from the lower left,
/// and the rows above them are kept for rooms beside the floors.
/// </summary>
public partial class StageManager
{
    /// <summary>Cells along each side of a room's square.</summary>
    public const int ROOM_SIZE = 80;

    // In cells.
    public Vector2Int worldGridSize = new(800, 400);
    public Vector2Int secretGridSize = new(160, 80);
    public Vector2Int sideSandboxWorldOrigin = new(880, 0);

    /// <summary>How many rooms beside the floors there is space for.</summary>
    public int reservedSpecialSlotCount = 40;

    public int MainRoomSlots => QuadrantsAcross * QuadrantsUp;

    /// <summary>With the rows for rooms beside the floors.</summary>
    public Vector2Int EffectiveWorldSize =>
        new(
            worldGridSize.x,
            worldGridSize.y
                + Math.Max(1, (reservedSpecialSlotCount + QuadrantsAcross - 1) / QuadrantsAcross) * ROOM_SIZE
        );

    int QuadrantsAcross => Math.Max(1, worldGridSize.x / ROOM_SIZE);
    int QuadrantsUp => Math.Max(1, worldGridSize.y / ROOM_SIZE);

    public Vector2Int GetFloorQuadrant(int floorIndex) =>
        new(floorIndex % QuadrantsAcross, floorIndex / QuadrantsAcross);

    /// <summary>Encounters count from 1. Those beyond the last place share it.</summary>
    public Vector2Int GetReservedQuadrant(int encounterId)
    {
        int slot = Math.Max(0, encounterId - 1);
        if (slot >= reservedSpecialSlotCount)
        {
            Log.Warning(
                $"[SecretRoom] Encounter index exceeded reserved special slot capacity. encounterId={encounterId}, "
                    + $"reservedCount={reservedSpecialSlotCount}"
            );
            slot = Math.Max(0, reservedSpecialSlotCount - 1);
        }
        return GetFloorQuadrant(MainRoomSlots + slot);
    }

    void EnsureWorldGridReady()
    {
        GridRepository cells = GridRepository.Instance;
        cells.RenewMainWorld(EffectiveWorldSize);
        cells.SetActiveContext(GridContextType.MainWorld);
    }

    void EnsureSideSandboxGridReady() =>
        GridRepository.Instance.InitializeSideSandbox(
            new Grid?[secretGridSize.x, secretGridSize.y],
            sideSandboxWorldOrigin
        );
}
