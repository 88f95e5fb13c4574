/*
 * Puts each status except None on a fresh enemy at every grade, and checks that it takes hold, has
 * a name to show, and ends without leaving pooled objects behind. The enemies live in a running
 * GameDriver, whose clock is moved on to let timed statuses run out. Lookups that must fail come
 * last, after the log was found free of warnings.
 */
using Engine;
using Xunit;

public sealed class ConditionContentTests
{
    [Fact]
    public void Every_status_can_be_given_at_every_grade_and_ends()
    {
        using GameDriver driver = GameDriver.Start();
        ConditionDatabase conditions = driver.Manager<DataManager>().ConditionDB;
        ObjectPoolManager pool = driver.Manager<ObjectPoolManager>();
        foreach (StatusType status in Enum.GetValues<StatusType>().Where(status => status != StatusType.None))
            for (int grade = 0; grade < ConditionDatabase.GradeCount; grade++)
            {
                Enemy enemy = driver.Put(
                    new Enemy
                    {
                        data = new() { maxHp = 1000, attackDamage = 100 },
                    },
                    3,
                    3
                );
                // The test itself is the owner of the effect, which is what lets
                // RemoveEffectsByOwner find it below.
                enemy.ConditionHandler.AddEffect(status, grade, enemy, this);
                ConditionData data = conditions.Get(status, grade);
                Assert.True(enemy.ConditionHandler.HasStatus(status), $"{status} {grade}");
                Assert.NotNull(data.tagDisplayName);
                // A duration of 0 or less doesn't run out, so such a status is taken away by its
                // owner. The extra 0.1 carries the clock past the end.
                if (data.duration > 0)
                    driver.Run(data.duration + 0.1f);
                else
                    enemy.ConditionHandler.RemoveEffectsByOwner(this);
                // An object still out of the pool here means that the status didn't hand back what
                // it had borrowed.
                Assert.Equal((false, 0), (enemy.ConditionHandler.HasAnyStatus(), pool.OutstandingTotal));
                enemy.Object.Destroy();
            }
        Assert.Empty(driver.Log.Warnings);
        foreach (
            (StatusType status, int grade) in new[]
            {
                (StatusType.None, 0),
                (StatusType.Burn, -1),
                (StatusType.Burn, 5),
            }
        )
            Assert.Null(conditions.Get(status, grade));
    }
}
