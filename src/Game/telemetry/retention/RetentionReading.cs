/*
 * Takes a snapshot of the hero's strength, his gear and his progress. Read asks the managers for
 * everything in one go; HighestStage and ReadWorn work out the parts that need a search.
 * Fingerprint joins all values except the run into one text, by which two readings can be
 * compared. A new field must be added there too if a change in it is to count.
 */
using System.Globalization;
using OutGame.Backend;
using static OutGame.Analytics.RunReading;

namespace OutGame.Analytics;

/// <summary>How strong the player is and how far he has come, all read at the same moment.</summary>
/// <param name="Slots">What his hero wears; null until that has been loaded.</param>
sealed record RetentionReading(
    string? RunId,
    string? StageKey,
    string? HighestStageKey,
    long? AstraAtk,
    long? AstraHp,
    string CharacterId,
    long? CharacterRank,
    string Authority,
    List<RtLoadoutSlot>? Slots
)
{
    public const string LoadoutAuthority = RtAuthority.ClientObserved;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Two readings with the same fingerprint differ at most in their run.</summary>
    public string Fingerprint =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{StageKey}|{HighestStageKey}|{AstraAtk}|{AstraHp}|{CharacterId}|{CharacterRank}|{Authority}|"
                + $"{string.Concat(Slots?.Select(static slot => $"{slot.Key}={slot.Fingerprint};") ?? [])}"
        );

    /// <summary>Null until the save has been loaded.</summary>
    public static RetentionReading? Read(string ownerUid)
    {
        if (!Save.IsInitialized)
            return null;
        PlayerType hero = Save.GetSavedPlayerType();
        // While an Astra upgrade of this owner still waits in the outbound queue, the reading is
        // marked as pending, otherwise as the server's. The rank is null if the hero has no
        // progress entry.
        return new(
            RunReading.CurrentId,
            RunReading.StageKey,
            HighestStage(),
            Save.Server.astraAttackLevel,
            Save.Server.astraHpLevel,
            NameOf(hero),
            Save.Server.characterProgress.Find(progress => progress.type == hero)?.breakthroughLevel,
            DurableOutboundQueue.HasPendingAstraUpgradeForUid(ownerUid)
                ? RtAuthority.LocalPending
                : RtAuthority.ServerSnapshot,
            ReadWorn()
        );
    }

    /// <summary>
    /// Takes the last chapter in catalog order with a cleared stage. Indexes begin at 0, so 7
    /// cleared stages give index 6, which relies on stages being cleared in order. Null if none is
    /// cleared.
    /// </summary>
    static string? HighestStage()
    {
        ClearedStages cleared = ClearedStages.Now;
        return
            CampaignCatalogData.LoadDefault().chapters.FindLast(chapter => cleared.CountIn(chapter.chapterId) > 0)
                is { chapterId: var latest }
            ? Key(latest, AnalyticsStageEventCatalog.NormalDifficulty, cleared.CountIn(latest) - 1)
            : null;
    }

    static List<RtLoadoutSlot>? ReadWorn()
    {
        EquipmentManager equipment = EquipmentManager.Instance;
        // A sync that never began fails this test like one still running. Null therefore differs
        // from a hero who wears nothing: he gets a list of empty slots.
        if (equipment.InitialEquipmentSyncTask is not { IsCompleted: true })
            return null;
        var slots = new List<RtLoadoutSlot>();
        foreach (EquipmentType place in Enum.GetValues<EquipmentType>())
        {
            // This level belongs to the place and is reported even when it is empty; the piece's
            // own enhancement goes into subLevel.
            int level = equipment.GetEquipmentSlotLevel(place);
            slots.Add(
                equipment.EquippedItems.TryGetValue(place, out EquipmentInstance? piece)
                    ? new(
                        RtItemKind.Equipment,
                        NameOf(place),
                        itemId: Number(piece.Data.itemID),
                        rarity: NameOf(piece.CurrentRarity),
                        level: level,
                        subLevel: piece.EnhancementLevel,
                        equipped: true
                    )
                    : RtLoadoutSlot.Empty(RtItemKind.Equipment, NameOf(place), level)
            );
        }
        StoneManager stones = StoneManager.Instance;
        // Locked places are left out, but the others keep their number: with place 1 locked,
        // stone_0 is followed by stone_2.
        for (int place = 0; place < StoneManager.EquipSlotCount; place++)
            if (stones.IsEquipSlotUnlocked(place))
                slots.Add(
                    stones.GetEquipped(place) is { } stone
                        ? new(
                            RtItemKind.Stone,
                            $"stone_{place}",
                            itemId: Number(stone.Data.itemID),
                            rarity: NameOf(stone.CurrentRarity),
                            level: null,
                            subLevel: stone.RerollCount,
                            equipped: true
                        )
                        : RtLoadoutSlot.Empty(RtItemKind.Stone, $"stone_{place}", level: null)
                );
        return slots;
    }

    static string Number(int id) => id.ToString(CultureInfo.InvariantCulture);
}
