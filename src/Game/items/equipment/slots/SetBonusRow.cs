/*
 * Fills one row of the bonus list from its config row and the lowest slot level, and turns on
 * either the reached sign or the cover. The description comes from a callback that writes each
 * effect through Write, where KeyOf decides which stats have words.
 */
using Engine;

/// <summary>A bonus for which all four slots need a certain level. It is dark until they have reached it.</summary>
public sealed class SetBonusRow : Component
{
    public required Text level,
        description;
    public required SceneObject cover,
        reached;

    /// <param name="lowest">The lowest level of the four slots.</param>
    public void Show(EquipmentSlotSetBonusRow row, int lowest)
    {
        level.Show("UI_EnhanceLevel_Name", row.minLevelAllSlots);
        description.WriteBy(() =>
        {
            // Effects whose stat has no key come back empty and drop out, so they leave no stray
            // commas.
            string effects = string.Join(", ", row.effects.Select(Write).Where(static text => text.Length > 0));
            return effects.Length > 0 ? effects : row.description;
        });
        reached.IsOn = lowest >= row.minLevelAllSlots;
        cover.IsOn = !reached.IsOn;
    }

    static string Write(EquipmentSlotSetBonusEffect effect)
    {
        float value = EquipmentSlotStatPreviewUtil.GetDisplayValue(effect.value, effect.statType, effect.modifierType);
        return KeyOf(effect.statType) is { } key
            ? Game.Of<Texts>().Format(key, value.ToString("0.#", Texts.Writing))
            : "";
    }

    /// <summary>
    /// A stat that isn't listed is left out of the text, so a new kind of effect needs its key
    /// here.
    /// </summary>
    static string? KeyOf(StatType stat) =>
        stat switch
        {
            StatType.Hp => "UI_Stat_HP_Name",
            StatType.Attack => "UI_Stat_Attack_Name",
            StatType.CriticalRate => "UI_Stat_CritChance_Name",
            StatType.CriticalDamage => "UI_Stat_CritDamage_Name",
            StatType.BossDamage => "slots.boss_damage",
            _ => null,
        };
}
