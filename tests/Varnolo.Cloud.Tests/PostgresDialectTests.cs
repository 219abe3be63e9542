/*
 * Checks that PostgresDialect lets go of old query texts, by preparing 2000 different ones and
 * counting those that survive a garbage collection.
 */
using Npgsql;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

public sealed class PostgresDialectTests
{
    [Fact]
    public void The_query_cache_does_not_grow_without_limit()
    {
        var dialect = new PostgresDialect();
        var searches = Enumerable.Range(0, 2000).Select(Search).ToList();
        GC.Collect();
        Assert.InRange(searches.Count(static search => search.IsAlive), 0, 1000);
        // Otherwise the dialect could be collected along with its cache, and the test would prove
        // nothing.
        GC.KeepAlive(dialect);

        WeakReference Search(int limit)
        {
            var search = $"SELECT $0 LIMIT {limit}";
            using var connection = new NpgsqlConnection();
            using var command = dialect.Prepare(connection, search, [1]);
            return new(search);
        }
    }
}
