namespace Varnolo.Online.Promises;

/// <summary>Members of <see cref="Handler"/> that the game doesn't use.</summary>
internal static class HandlerExtensions
{
    extension(Handler handler)
    {
        /// <summary>Adds this handler to a group, which then also receives its failures.</summary>
        /// <param name="index">Not used. A group keeps its promises in the order in which they are added.</param>
        public Handler Then(PromiseGroup promiseGroup, int index = 0)
        {
            promiseGroup.AddPromise(handler);
            return handler;
        }
    }
}
