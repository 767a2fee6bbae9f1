/*
 * Plays short scripts of adds and lookups against a cache, then checks which keys are left.
 */
using Xunit;

namespace Storvane.Player.Tests;

public class BoundedCacheTests
{
    /// <summary>
    /// Looking up a (written ?a) makes b the oldest, so adding c drops b. Capacity 0 means no
    /// limit: all six keys stay.
    /// </summary>
    [Theory]
    [InlineData(2, "acd", "cd")]
    [InlineData(2, "ab?ac", "ac")]
    [InlineData(2, "aba", "ab")]
    [InlineData(0, "abcabcdef", "abcdef")]
    public void KeepsTheMostRecentlyUsedValues(int capacity, string uses, string kept)
    {
        var cache = new BoundedCache<string>(capacity);
        for (var i = 0; i < uses.Length; i++)
            if (uses[i] == '?')
                Assert.NotNull(cache.Get(uses[++i].ToString()));
            else
                cache.Add(uses[i].ToString(), uses);

        cache.Add(null, uses);

        Assert.Null(cache.Get(null));
        Assert.Equal(kept.Length, cache.Count);
        Assert.All(kept, key => Assert.Equal(uses, cache.Get(key.ToString())));
        cache.Clear();
        Assert.Null(cache.Get(kept[..1]));
    }
}
