/*
 * Builds the guide as one text when the popup opens. Write pairs each step with its successor and
 * gives every pair a line for the change and a line for its cost.
 */
using System.Text;
using Engine;

/// <summary>Lists all steps of equipment, and what each merge takes.</summary>
public sealed class MergeGuide : PopupUI
{
    public required Text steps;

    protected override void OnOpen() => steps.WriteBy(Write);

    static string Write()
    {
        var text = new StringBuilder();
        List<EquipmentStep> all = Game.Of<Content>().Get<EquipmentGrowth>(EquipmentGrowth.ResourceName).steps;
        // Zip stops at the shorter list, so four steps give three entries, and the last step
        // appears just as a goal. Materials, rarity and stones are read from the step being left,
        // not the one reached.
        foreach ((EquipmentStep step, EquipmentStep next) in all.Zip(all.Skip(1)))
        {
            string takes = Game.Of<Texts>()
                .Format(
                    step.takesSlot ? "merge.guide_slot" : "merge.guide_same",
                    step.materials,
                    EquipmentNames.OfRarity(step.rarity)
                );
            text.Append(NameOf(step))
                .Append("  >  ")
                .Append(NameOf(next))
                .Append('\n')
                .Append("<needed>")
                .Append(takes);
            if (step.phantasmStones > 0)
                text.Append("  <sprite=icons/rune> ").Append(step.phantasmStones);
            text.Append("</needed>\n");
        }
        return text.ToString().TrimEnd();
    }

    /// <summary>
    /// The tier is shown as a row of stars: tier 2 adds two, tier 0 none.
    /// </summary>
    static string NameOf(EquipmentStep step) =>
        EquipmentNames.OfRarity(step.rarity) + string.Concat(Enumerable.Repeat("<sprite=icons/star>", step.tier));
}
