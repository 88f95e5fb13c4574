/*
 * Gives tests a small feature of their own: a purse kept in the account, one function that earns
 * coins and one that hands them to another account. Both change the purse first and judge the
 * request afterwards, so a test can see what becomes of a change whose function then fails.
 */
using Server;

/// <summary>Coins with functions as features have them: each counts a change once for each key.</summary>
sealed class TestPurse
{
    public int coins;

    [Function("testEarn")]
    static TestEarnResponse Earn(Account account, TestEarnRequest asked)
    {
        TestPurse purse = account.Get<TestPurse>();
        purse.coins += asked.coins;
        // A negative amount throws only after the purse has changed; zero throws nothing but
        // answers with ok false.
        if (asked.coins < 0)
            throw new InvalidOperationException("A mistake after the change.");
        return new()
        {
            ok = asked.coins > 0,
            coins = purse.coins,
            version = asked.version,
        };
    }

    [Function("testGive", Other = "to")]
    static TestEarnResponse Give(Account account, Account other, TestGiveRequest asked)
    {
        TestPurse purse = account.Get<TestPurse>(),
            theirs = other.Get<TestPurse>();
        purse.coins -= asked.coins;
        theirs.coins += asked.coins;
        // Giving more than one has is carried out and only reported: 5 coins less 8 answers ok
        // false with -3.
        return new() { ok = purse.coins >= 0, coins = purse.coins };
    }
}

public sealed class TestEarnRequest
{
    public string idempotencyKey = "",
        version = "";
    public int coins;
}

public sealed class TestGiveRequest
{
    public string idempotencyKey = "",
        to = "";
    public int coins;
}

public sealed class TestEarnResponse
{
    public bool ok,
        idempotent;
    public int coins;
    public string version = "";
}
