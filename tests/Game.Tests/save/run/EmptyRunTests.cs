/*
 * Guards the forgetting of a finished run against counters that are added later. Reflection puts a
 * value into each public primitive field of ActiveRunData, EmptyRun.ForgetIdentity runs, and the
 * fields that still hold that value must be exactly those named in the list.
 */
using System.Reflection;
using Xunit;

public sealed class EmptyRunTests
{
    /// <summary>These are forgotten elsewhere. Any other number would count on in the next run.</summary>
    const string Left =
        "adReviveUsed runtimeStageLoop runtimeKarmaPoints runtimeKarmaGaugePoints runtimePlaySeconds "
        + "runtimeKarmaGaugeIsOfLevel";

    [Fact]
    public void What_was_counted_in_a_run_ends_with_it()
    {
        var run = new ActiveRunData();
        FieldInfo[] numbers = [.. typeof(ActiveRunData).GetFields().Where(static field => field.FieldType.IsPrimitive)];
        foreach (FieldInfo number in numbers)
            number.SetValue(run, Counted(number));
        EmptyRun.ForgetIdentity(run);
        string[] known = Left.Split(' ');
        string[] left =
        [
            .. numbers
                .Where(number => Equals(number.GetValue(run), Counted(number)))
                .Select(static number => number.Name),
        ];
        // Equal sets catch both mistakes: a new field that nothing forgets, and a listed one that
        // is now forgotten.
        Assert.True(
            left.ToHashSet().SetEquals(known),
            "Forget these in EmptyRun.ForgetCounts, or write them into the list above: "
                + $"{string.Join(' ', left.Except(known))}\n"
                + $"These stand in that list, but are forgotten: {string.Join(' ', known.Except(left))}"
        );

        // Gives 2 in the field's own type, so a bool gets true and a long 2L. Boxed values of
        // different types would never be equal.
        static object Counted(FieldInfo number) => Convert.ChangeType(2, number.FieldType);
    }
}
