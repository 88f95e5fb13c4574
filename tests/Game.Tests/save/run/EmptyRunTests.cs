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
        string left = string.Join(
            ' ',
            numbers.Where(number => Equals(number.GetValue(run), Counted(number))).Select(static number => number.Name)
        );
        Assert.True(left == Left, $"Forget them in EmptyRun.ForgetCounts, or write them into the list above: {left}");

        static object Counted(FieldInfo number) => Convert.ChangeType(2, number.FieldType);
    }
}
